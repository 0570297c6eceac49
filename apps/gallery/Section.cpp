/*
 * Gives the gallery's pages their common form: a title over examples, and a name under a single
 * one.
 */
#include "Section.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

// A view of its own because the palette has to be asked from a context, which `named` doesn't
// have.
struct Caption {
  std::string name;

  View body(ViewContext& context) const {
    return text(name) | textAlignment(Alignment::center) | tidewellFont({11})
           | foreground(TidewellDesign::palette(context).secondaryText);
  }
};

}  // namespace

View section(std::string title, View examples) {
  return vstack({.alignment = Alignment::leading, .spacing = 12},
                text(std::move(title)) | tidewellFont({18, Weight::semibold})
                    | accessibility({.isHeader = true}),
                std::move(examples))
         | padding({.bottom = 20});
}

View named(std::string name, View example) {
  return vstack({.spacing = 10}, std::move(example), Caption{std::move(name)});
}
