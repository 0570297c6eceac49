/*
 * Pins down, text in and text out, how AgentHookDocument adds our hook entries to a settings file,
 * takes them out and reports the change. Short builders nest into one another: ourCommand goes
 * into entry, entry into group, group into sessionStart, and laidOut gives the whole the default
 * layout, so that results can be compared byte for byte. `connected` and `disconnected` run the
 * edit with the agent's additions or with none.
 */
#include <gtest/gtest.h>

#include "AgentSpaceNotice/Connector/AgentHookConnector.h"
#include "AgentSpaceNotice/Connector/AgentHookDocument.h"
#include "testsupport/ErrorOf.h"

using enum AgentHookConnectorError;
using enum AgentKind;

namespace {

// `toolPath` stands for where the app is; another one than the default makes the entries in a file
// stale.
std::vector<HookAddition> additions(AgentKind agent, const char* toolPath = "/opt/tidewell-notice") {
  return *AgentHookConnector(Path(toolPath)).additions(agent);
}

// Spelled out here instead of taken from the connector, so a change in the command's wording fails
// the tests.
std::string ourCommand(std::string_view agent = "codex", std::string_view folder = "/opt") {
  const std::string path = std::string(folder) + "/tidewell-notice";
  return "[ -x '" + path + "' ] || exit 0; exec '" + path + "' hook --agent " + std::string(agent);
}

/// A compact text in the layout of a settings file.
std::string laidOut(std::string_view compact) {
  // An edit lays out what it changes, so inputs must have the same layout or the comparison would
  // fail on spaces alone.
  const auto document = OrderedJSON::parse(compact);
  if (!document) ADD_FAILURE() << "does not parse: " << compact;
  return document ? *document->root.serialized({}) : "";
}

/// A hook entry that has nothing but a command.
std::string entry(std::string_view command) {
  return "{\"command\":\"" + std::string(command) + "\"}";
}
std::string group(std::string_view entries) {
  return "{\"hooks\":[" + std::string(entries) + "]}";
}
std::string sessionStart(std::string_view groups) {
  return laidOut("{\"hooks\":{\"SessionStart\":[" + std::string(groups) + "]}}");
}

AgentHookDocumentEdit connected(const std::string& contents, AgentKind agent) {
  const auto edit = AgentHookDocument::edit(contents, additions(agent), agent);
  if (!edit) ADD_FAILURE() << "can't connect " << contents;
  return edit.value_or(AgentHookDocumentEdit());
}
AgentHookDocumentEdit disconnected(const std::string& contents, AgentKind agent) {
  const auto edit = AgentHookDocument::edit(contents, {}, agent);
  if (!edit) ADD_FAILURE() << "can't disconnect " << contents;
  return edit.value_or(AgentHookDocumentEdit());
}

}  // namespace

TEST(AgentHookDocument, RemovesOnlyCommandsThatAreOursToTheLetter) {
  const std::string ours = ourCommand("claude-code");
  // The tool's folder and the agent may differ from the current ones, so entries from another
  // place are found. The rest must match to the character, both paths must be the same, the tool's
  // name must be whole and the agent a known one: claude is not. The last command breaks off
  // inside the path.
  const struct {
    std::string command;
    bool isOurs;
  } cases[] = {
      {ours, true},
      {ourCommand("grok", "/Applications/Old place/Pebblo.app"), true},
      {ours + " ", false},
      {" " + ours, false},
      {ours + "x", false},
      {ourCommand("claude"), false},
      {ourCommand("codex", "/opt/tidewell-notice/"), true},
      {"[ -x '/a/tidewell-notice' ] || exit 0; exec '/b/tidewell-notice' hook --agent codex", false},
      {"[ -x '/a/my-tidewell-notice' ] || exit 0; exec '/a/my-tidewell-notice' hook --agent codex", false},
      {"[ -x 'tidewell-notice' ] || exit 0; exec 'tidewell-notice' hook --agent codex", true},
      {"'/opt/tidewell-notice' hook --agent codex", false},
      {"[ -x '", false},
  };
  for (const auto& [command, isOurs] : cases) {
    const std::string contents = sessionStart(group(entry(command)));
    // A command of ours takes its group along and leaves the event with an empty array; any other
    // leaves the bytes as they were.
    EXPECT_EQ(disconnected(contents, claudeCode).newContents, isOurs ? sessionStart("") : contents)
        << command;
  }
}

TEST(AgentHookDocument, TakesOurEntriesOutAndLeavesTheirNeighboursInPlace) {
  const std::string ours = entry(ourCommand()), other = entry("other");
  const std::string mine = group(ours), theirs = group(other), placeholder = group("");
  // For Codex, [mine, theirs] keeps an empty group at 0 so that theirs stays at 1, while in
  // [theirs, mine] nothing follows and the group goes. A matcher alone doesn't save an emptied
  // group, a note does.
  const struct {
    std::string groups, forClaude, forCodex;
  } cases[] = {
      // In a Codex file the position of every other group must stay.
      {mine + "," + theirs, theirs, placeholder + "," + theirs},
      {theirs + "," + mine, theirs, theirs},
      {theirs + "," + mine + "," + mine + "," + theirs, theirs + "," + theirs,
       theirs + "," + placeholder + "," + placeholder + "," + theirs},
      {group(other + "," + ours), theirs, theirs},
      {group(ours + "," + ours), "", ""},
      // A group with anything of its own stays.
      {"{\"matcher\":7,\"hooks\":[" + ours + "]}", "", ""},
      {"{\"matcher\":7,\"hooks\":[" + ours + "],\"note\":1}", "{\"matcher\":7,\"hooks\":[],\"note\":1}",
       "{\"matcher\":7,\"hooks\":[],\"note\":1}"},
  };
  for (const auto& [groups, forClaude, forCodex] : cases) {
    EXPECT_EQ(disconnected(sessionStart(groups), claudeCode).newContents, sessionStart(forClaude)) << groups;
    EXPECT_EQ(disconnected(sessionStart(groups), codex).newContents, sessionStart(forCodex)) << groups;
  }
}

TEST(AgentHookDocument, TellsWhenCodexHooksMoveWithinTheirGroup) {
  const std::string ours = entry(ourCommand()), other = entry("other");
  // With ours at 0 and other at 1, taking ours out moves other to 0. In the reverse order other
  // keeps 0, and in a Claude file the move isn't reported.
  EXPECT_TRUE(disconnected(sessionStart(group(ours + "," + other)), codex).shiftsHooksWithinGroups);
  EXPECT_FALSE(disconnected(sessionStart(group(other + "," + ours)), codex).shiftsHooksWithinGroups);
  EXPECT_FALSE(disconnected(sessionStart(group(ours + "," + other)), claudeCode).shiftsHooksWithinGroups);
}

TEST(AgentHookDocument, PutsACodexGroupBackWhereItWas) {
  // The group as connecting writes it into an empty file.
  const std::string fresh = [] {
    const auto snippet = OrderedJSON::parse(connected("{}", codex).newContents);
    return *snippet->root.value("hooks")->value("SessionStart")->array()->front().serialized({});
  }();
  const std::string stale = group(entry(ourCommand("codex", "/old"))), theirs = group(entry("other")),
                    placeholder = group("");
  // Our stale group is replaced where it stands, even if an empty group comes earlier. Only
  // without one is the first empty group filled, which sets the flag; with neither, the group goes
  // to the end.
  const struct {
    std::string groups, expected;
    bool changesEmptySlots;
  } cases[] = {
      {stale + "," + theirs, fresh + "," + theirs, false},
      {theirs + "," + stale, theirs + "," + fresh, false},
      {placeholder + "," + theirs + "," + stale, placeholder + "," + theirs + "," + fresh, false},
      {theirs + "," + placeholder + "," + theirs, theirs + "," + fresh + "," + theirs, true},
      {theirs, theirs + "," + fresh, false},
  };
  for (const auto& [groups, expected, changesEmptySlots] : cases) {
    const auto edit = connected(sessionStart(groups), codex);
    const auto document = OrderedJSON::parse(edit.newContents);
    // Looks at this event alone, so additions to other events don't matter, and compares parsed
    // values.
    EXPECT_EQ(*document->root.value("hooks")->value("SessionStart"),
              *OrderedJSON::parse(sessionStart(expected))->root.value("hooks")->value("SessionStart"))
        << groups;
    EXPECT_EQ(edit.changesEmptySlots, changesEmptySlots) << groups;
  }
}

TEST(AgentHookDocument, ShowsEveryLineThatComesOrGoes) {
  const std::string groups = group(entry(ourCommand())) + "," + group(entry("other"));
  EXPECT_EQ(disconnected(sessionStart(groups), codex).changedText,
            "- hooks.SessionStart\n"
            "-   \"command\": \"" +
                ourCommand() +
                "\"\n"
                "+ hooks.SessionStart\n"
                "+   {\n"
                "+     \"hooks\": []\n"
                "+   }");
  // The event's name has a line break in it; it is shown quoted and escaped so that it can't start
  // a line of its own.
  EXPECT_EQ(disconnected(laidOut("{\"hooks\":{\"a\\nb\":[" + groups + "]}}"), grok).changedText,
            "- hooks.\"a\\nb\"\n"
            "-   \"command\": \""
                + ourCommand() + "\"");
  EXPECT_EQ(connected("{}", grok).changedText,
            "+ hooks.PostToolUse\n"
            "+   {\n"
            "+     \"matcher\": \"Bash\",\n"
            "+     \"hooks\": [\n"
            "+       {\n"
            "+         \"type\": \"command\",\n"
            "+         \"command\": \"" +
                ourCommand("grok") +
                "\",\n"
                "+         \"timeout\": 5\n"
                "+       }\n"
                "+     ]\n"
                "+   }");

  // A file from the old path, connected from a new one: the removals of both events come before
  // the additions. An old entry is shown by its command, a new one in full.
  const std::string stale = connected("{}", antigravity).newContents;
  const auto edit =
      AgentHookDocument::edit(stale, additions(antigravity, "/new/tidewell-notice"), antigravity);
  ASSERT_TRUE(edit);
  const std::string added =
      "+   {\n"
      "+     \"type\": \"command\",\n"
      "+     \"command\": \"" +
      ourCommand("antigravity", "/new") +
      "\",\n"
      "+     \"timeout\": 5\n"
      "+   }";
  EXPECT_EQ(edit->changedText,
            "- pebblo-notice.SessionStart\n"
            "-   \"command\": \"" +
                ourCommand("antigravity") +
                "\"\n"
                "- pebblo-notice.PreInvocation\n"
                "-   \"command\": \"" +
                ourCommand("antigravity") +
                "\"\n"
                "+ pebblo-notice.SessionStart\n" +
                added +
                "\n"
                "+ pebblo-notice.PreInvocation\n" +
                added);
}

TEST(AgentHookDocument, RefusesTheWholeFileForOneOddShape) {
  // The odd part may lie in an event nobody knows, or beside a good one. A null for hooks isn't
  // taken as missing.
  for (const char* contents : {
           "[]",
           "{\"hooks\":[]}",
           "{\"hooks\":null}",
           "{\"hooks\":{\"Unknown\":{}}}",
           "{\"hooks\":{\"Stop\":[[]]}}",
           "{\"hooks\":{\"Stop\":[{\"hooks\":{}}]}}",
           "{\"hooks\":{\"SessionStart\":[],\"Stop\":[{\"hooks\":[\"echo\"]}]}}",
       })
    for (const AgentKind agent : {claudeCode, codex, grok}) {
      EXPECT_EQ(errorOf(AgentHookDocument::edit(contents, additions(agent), agent)), unexpectedShape)
          << contents;
      EXPECT_EQ(errorOf(AgentHookDocument::edit(contents, {}, agent)), unexpectedShape) << contents;
      EXPECT_EQ(errorOf(AgentHookDocument::ourEntries(contents, agent)), unexpectedShape) << contents;
    }
}

TEST(AgentHookDocument, KeepsOutOfAnAntigravityMemberThatSomebodyEdited) {
  const std::string command = "\"command\":\"" + ourCommand("antigravity") + "\"";
  // The order of members and the value of the number don't matter: 1e1 passes. Type and command
  // must be there and right, with no further member, in a known event that isn't empty. Otherwise
  // somebody else may have had a hand in it.
  const struct {
    std::string member;
    bool isOurs;
  } cases[] = {
      {"{\"PreInvocation\":[{\"timeout\":1e1," + command + ",\"type\":\"command\"}]}", true},
      {"{\"PreInvocation\":[{\"timeout\":\"5\"," + command + ",\"type\":\"command\"}]}", false},
      {"{\"PreInvocation\":[{\"timeout\":5," + command + "}]}", false},
      {"{\"PreInvocation\":[{\"timeout\":5," + command + ",\"type\":\"command\",\"a\":1}]}", false},
      {"{\"PreInvocation\":[{\"timeout\":5," + command + ",\"type\":\"shell\"}]}", false},
      {"{\"PreInvocation\":[{\"timeout\":5,\"command\":\"" + ourCommand("grok")
           + "\",\"type\":\"command\"}]}",
       false},
      {"{\"Other\":[{\"timeout\":5," + command + ",\"type\":\"command\"}]}", false},
      {"{\"PreInvocation\":[]}", false},
      {"{}", false},
      {"[]", false},
      {"null", false},
  };
  for (const auto& [member, isOurs] : cases) {
    // z and a stand around our member to show that its neighbours stay in order.
    const std::string contents = laidOut("{\"z\":1,\"pebblo-notice\":" + member + ",\"a\":[]}");
    for (const auto& entries : {additions(antigravity), {}}) {
      const auto edit = AgentHookDocument::edit(contents, entries, antigravity);
      EXPECT_EQ(errorOf(edit), isOurs ? std::nullopt : std::optional(handEditedEntry)) << member;
    }
    EXPECT_EQ(AgentHookDocument::ourEntries(contents, antigravity).has_value(), isOurs) << member;
    if (!isOurs) continue;
    EXPECT_EQ(disconnected(contents, antigravity).newContents, laidOut("{\"z\":1,\"a\":[]}"));
  }
}

TEST(AgentHookDocument, SaysWhenAFileIsLaidOutAnew) {
  // The first connect settles the layout, so a second has nothing to change.
  const std::string usual = connected("{\n\t\"a\": 1\n}", claudeCode).newContents;
  EXPECT_FALSE(connected(usual, claudeCode).reformatsFile);
  EXPECT_EQ(connected(usual, claudeCode).changedText, "");
  // A missing space after the colon, or blank lines at the end, don't fit the layout that an edit
  // writes, so the flag is set.
  EXPECT_TRUE(connected("{\n\t\"a\":1\n}", claudeCode).reformatsFile);
  EXPECT_TRUE(connected(usual + "\n\n", claudeCode).reformatsFile);
  // Nothing to take out: nothing is laid out either.
  EXPECT_EQ(disconnected("{ }", claudeCode), AgentHookDocumentEdit{"{ }"});
}

TEST(AgentHookDocument, RefusesAFileThatWouldFillTheMemory) {
  // About a megabyte of input that would grow to gigabytes: with one number per line and at least
  // 1,000,000 spaces before each, 2,001 numbers take over 2 GB.
  std::string wideIndent = "{\n" + std::string(1'000'000, ' ') + "\"a\":[1";
  for (int i = 0; i < 2'000; ++i) wideIndent += ",1";
  wideIndent += "]}";
  EXPECT_EQ(errorOf(AgentHookDocument::edit(wideIndent, additions(grok), grok)), unparsable);

  // Each of our entries is reported with the name of its event.
  std::string longName = "{\"hooks\":{\"" + std::string(1'000'000, 'a') + "\":[" + group(entry(ourCommand()));
  // 2,001 entries, each reported with a name of 1,000,000 characters, would come to 2 GB.
  for (int i = 0; i < 2'000; ++i) longName += "," + group(entry(ourCommand()));
  longName += "]}}";
  EXPECT_EQ(errorOf(AgentHookDocument::edit(longName, {}, grok)), unparsable);
  EXPECT_EQ(errorOf(AgentHookDocument::ourEntries(longName, grok)), unparsable);
}
