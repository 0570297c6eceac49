/*
 * Gives tests one sample settings file per agent, as the exact bytes a user might have on disk.
 * The samples differ on purpose in indentation, line ends, structure and spelling, so code that
 * edits such files can be held to leaving foreign parts byte for byte as they were. Tidying a
 * sample up would take away what it tests.
 */
#pragma once

#include <string>

#include "AgentSpaceNotice/Notice/AgentKind.h"

/// A settings file as an agent's user may have it: hooks of other tools, some with names and commands
/// much like ours, keys in no order, and spellings that a usual JSON library would change.
inline std::string settingsOf(AgentKind agent) {
  switch (agent) {
    case AgentKind::claudeCode:
      return R"json({
  "$schema": "https://json.schemastore.org/claude-code-settings.json",
  "model": "opus",
  "permissions": {
    "deny": [],
    "allow": [
      "Bash(npm run build && npm test > out.log)",
      "Read(~\/Caf\u00e9\/**)"
    ]
  },
  "hooks": {
    "SessionStart": [
      {
        "hooks": [
          {
            "type": "command",
            "command": "'/opt/tidewell-notice-plus/tidewell-notice' hook --agent claude-code"
          }
        ]
      }
    ],
    "UserPromptSubmit": [],
    "PostToolUse": [
      {
        "matcher": "Bash|Agent",
        "hooks": [
          {
            "command": "[ -x '/opt/tidewell-notice' ] || exit 0; exec '/opt/tidewell-notice' hook --agent claude-code 2>&1",
            "timeout": 5.0,
            "type": "command"
          }
        ]
      }
    ],
    "PostToolUseFailure": [
      {
        "matcher": "Bash"
      }
    ],
    "Stop": [
      {
        "hooks": [
          {
            "type": "command",
            "command": "notify-send \"done\" && echo \"\u2713\""
          }
        ]
      }
    ]
  },
  "cleanupPeriodDays": 1E+2,
  "alwaysThinkingEnabled": true
}
)json";
    case AgentKind::codex:
      // Indented with tabs and without a line break at the end. An empty group stands before a
      // filled one, so the first group isn't always the one with hooks.
      return R"json({
	"hooks": {
		"UserPromptSubmit": [
			{
				"hooks": []
			},
			{
				"hooks": [
					{
						"type": "command",
						"command": "python3 ~/.codex/log.py <\"$IN\" >>log",
						"timeout": 30
					}
				]
			}
		],
		"PostToolUse": [],
		"SessionStart": [
			{
				"matcher": "startup|resume",
				"hooks": [
					{
						"type": "command",
						"command": "[ -x '/opt/pebblo-notice' ] || exit 0; exec '/opt/pebblo-notice' hook --agent codex",
						"statusMessage": "Pebblo: checking free disk space"
					}
				]
			}
		]
	}
})json";
    case AgentKind::antigravity:
      // Here events sit under named entries instead of one "hooks" object. "pebblo-notices" has a
      // string where a list of groups would be expected, and "a" is null, so neither can be taken
      // for an object of lists unseen.
      return R"json({
    "zz-formatter": {
        "PostToolUse": [
            {
                "matcher": "write_file",
                "hooks": [
                    {
                        "type": "command",
                        "command": "gofmt -l . && true"
                    }
                ]
            }
        ]
    },
    "pebblo-notices": {
        "SessionStart": "not ours, whatever it is"
    },
    "a": null
}
)json";
    case AgentKind::grok:
      // Written with escapes because the line ends are CR LF, which a raw string would not
      // reliably keep.
      return "{\r\n  \"hooks\": {\r\n    \"PostToolUse\": [\r\n      {\r\n        \"matcher\": \"Bash\",\r\n"
             "        \"hooks\": [\r\n          {\r\n            \"command\": \"date > /tmp/last\"\r\n"
             "          }\r\n        ]\r\n      }\r\n    ]\r\n  },\r\n  \"note\": \"mine & yours\"\r\n}\r\n";
  }
  // Reached only by a value that has no case above.
  return {};
}
