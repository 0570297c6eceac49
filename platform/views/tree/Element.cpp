#include "views/tree/Element.h"

#include "views/tree/Arranging.h"
#include "views/tree/Painting.h"

namespace views {

std::shared_ptr<const Values> Element::valuesForChildren(const Node& node) const {
  return node.values();
}

void Element::paint(Node& node, Painting& painting) const {
  painting.paintChildren(node);
}

bool Wrapper::isThere(Node& node) const {
  return !node.boxes().empty();
}

Arrangement Wrapper::arrange(Node& node, const ProposedSize& proposal) const {
  return arrangeAsOne(node.boxes(), proposal);
}

double Wrapper::priority(Node& node) const {
  const auto& boxes = node.boxes();
  return boxes.size() == 1 ? boxes[0]->element().priority(*boxes[0]) : 0;
}

}  // namespace views
