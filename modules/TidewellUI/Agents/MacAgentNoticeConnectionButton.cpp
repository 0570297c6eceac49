#include "TidewellUI/Agents/MacAgentNoticeConnectionButton.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "views/Views.h"

View MacAgentNoticeConnectionButton::body(ViewContext&) const {
  const auto press = [controls = controls, agent = agent, action = control.action] {
    MacAgentNoticeHostState host = controls.host.get();
    host.lastSource = agent;
    controls.host.set(host);
    if (action == MacAgentNoticeSettingsModel::RowAction::disconnect) {
      controls.model->disconnect(agent, host.id);
    } else {
      controls.model->connect(agent, host.id);
    }
  };
  return button(control.title, press) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
         | idealSize() | accessibility({.label = control.accessibilityLabel});
}
