#include "views/Accessibility.h"

#include <algorithm>
#include <iterator>

#include "views/toolkit/ViewWidget.h"
#include "views/tree/Node.h"
#include "views/tree/Semantics.h"

namespace views {

namespace {

void collectControls(const std::vector<Semantics>& elements, std::vector<const Semantics*>& controls) {
  for (const Semantics& element : elements) {
    if (element.press || element.type || element.step)
      controls.push_back(&element);
    else
      collectControls(element.children, controls);
  }
}

/// What can be done with a single control in a view can be done with the whole; several are known by name.
void takeControls(Semantics& whole, const std::vector<Semantics>& parts) {
  std::vector<const Semantics*> controls;
  collectControls(parts, controls);
  if (controls.size() == 1) {
    whole = *controls.front();
    return;
  }
  for (const Semantics* control : controls) {
    if (control->press) whole.actions.push_back({control->label, control->press});
  }
}

class Described final : public TransparentWrapper {
 public:
  Described(View content, Accessibility accessibility)
      : TransparentWrapper(std::move(content)), accessibility_(std::move(accessibility)) {}

  void describe(Node& node, std::vector<Semantics>& elements) const override {
    using Children = Accessibility::Children;
    if (accessibility_.children != Children::separate) {
      // What has nothing to read in it was drawn.
      Semantics whole = {.node = &node, .role = elements.empty() ? Role::image : Role::text};
      takeControls(whole, elements);
      if (accessibility_.children == Children::combined) {
        if (elements.size() == 1) whole = elements.front();
        whole.label = joinedLabels(elements);
        takeStates(whole, elements);
      } else {
        whole.label = whole.value = whole.hint = "";
      }
      whole.bounds = node.bounds();
      whole.children.clear();
      elements = {std::move(whole)};
    }
    const bool says = accessibility_.label || accessibility_.value || accessibility_.isOn;
    if (elements.empty() && says)
      elements.push_back({.node = &node, .role = Role::image, .bounds = node.bounds()});
    if (elements.size() > 1 && says) {
      Semantics group = {.node = &node, .role = Role::group, .bounds = node.bounds()};
      group.children = std::exchange(elements, {});
      elements.push_back(std::move(group));
    }
    for (Semantics& element : elements) add(element);
  }

 private:
  void add(Semantics& element) const {
    if (accessibility_.label) element.label = *accessibility_.label;
    if (accessibility_.value) element.value = *accessibility_.value;
    if (accessibility_.hint) element.hint = *accessibility_.hint;
    element.isSelected |= accessibility_.isSelected;
    element.isHeader |= accessibility_.isHeader;
    if (accessibility_.isOn) {
      element.role = accessibility_.isOneOfSeveral ? Role::radioButton : Role::checkBox;
      element.isOn = accessibility_.isOn;
      element.isMixed = accessibility_.isMixed;
    }
    if (accessibility_.isExpanded) element.isExpanded = accessibility_.isExpanded;
    element.actions.insert(element.actions.end(), accessibility_.actions.begin(),
                           accessibility_.actions.end());
  }

  Accessibility accessibility_;
};

class Unread final : public TransparentWrapper {
 public:
  using TransparentWrapper::TransparentWrapper;
  void describe(Node&, std::vector<Semantics>& elements) const override { elements.clear(); }
};

class ReaderFocus final : public TransparentWrapper {
 public:
  ReaderFocus(View content, bool isWanted) : TransparentWrapper(std::move(content)), isWanted_(isWanted) {}

  bool followsLife() const override { return true; }
  void appeared(Node& node) const override { painted(node); }
  void painted(Node& node) const override {
    if (std::exchange(node.data<Former>().wasWanted, isWanted_) || !isWanted_) return;
    if (auto* widget = dynamic_cast<ViewWidget*>(node.tree().surface())) widget->reader().moveTo(node);
  }

 private:
  struct Former {
    bool wasWanted = false;
  };
  bool isWanted_;
};

}  // namespace

std::vector<Semantics> semanticsOf(Node& node) {
  if (!node.isShown() || node.element().hides()) return {};
  std::vector<Semantics> elements;
  for (const auto& child : node.children()) {
    if (!child || child->isPresented()) continue;
    std::vector<Semantics> inside = semanticsOf(*child);
    std::ranges::move(inside, std::back_inserter(elements));
  }
  node.element().describe(node, elements);
  return elements;
}

void takeStates(Semantics& whole, const std::vector<Semantics>& parts) {
  for (const Semantics& part : parts) {
    whole.isSelected |= part.isSelected;
    if (part.isExpanded) whole.isExpanded = part.isExpanded;
    if (!part.isOn) continue;
    whole.role = part.role;
    whole.isOn = part.isOn;
    whole.isMixed = part.isMixed;
  }
}

std::string joinedLabels(const std::vector<Semantics>& elements) {
  std::string joined;
  for (const Semantics& element : elements) {
    std::string label = element.label;
    if (label.empty()) label = joinedLabels(element.children);
    if (label.empty()) continue;
    const bool isSentence = joined.ends_with('.') || joined.ends_with("。");
    if (!joined.empty()) joined += isSentence ? " " : ", ";
    joined += label;
  }
  return joined;
}

}  // namespace views

Modifier accessibility(Accessibility accessibility) {
  return [=](View view) { return views::make<views::Described>(std::move(view), accessibility); };
}

Modifier accessibilityHidden() {
  return [](View view) { return views::make<views::Unread>(std::move(view)); };
}

Modifier accessibilityFocus(bool isWanted) {
  return [=](View view) { return views::make<views::ReaderFocus>(std::move(view), isWanted); };
}
