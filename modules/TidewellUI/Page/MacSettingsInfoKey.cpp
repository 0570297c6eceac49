#include "TidewellUI/Page/MacSettingsInfoKey.h"

std::string explanation(MacSettingsInfoKey key, const TidewellCopy& copy) {
  switch (key) {
    case MacSettingsInfoKey::customFolderSafety:
      return copy.text(
          "사용자 지정 폴더 항목은 자동 선택되지 않으며 수동 확인 등급으로 표시됩니다. 홈, 시스템, 볼륨 "
          "루트처럼 넓거나 보호된 위치는 거부됩니다.",
          "Custom-folder items are never auto-selected and are marked Manual Review. Broad or protected "
          "roots such as Home, system folders, and volume roots are rejected.");
    case MacSettingsInfoKey::agentSpaceNotice:
      return copy.text(
          "남은 공간이 기준보다 적어지면 연결된 에이전트에게 알려요. 꺼도 설정 파일은 그대로 두고 알림만 "
          "멈춰요. 이 알림은 아무것도 지우지 않고, 무엇을 지울지는 에이전트가 정해요.",
          "When free space falls below a level, connected agents are told. Turning this off stops only the "
          "notices and leaves the settings files as they are. This notice deletes nothing; the agent decides "
          "what to delete.");
    case MacSettingsInfoKey::agentMemoryNotice:
      return copy.text(
          "컴퓨터의 메모리 압박이 경고 이상이 되면 연결된 에이전트에게 알려요. 에이전트가 자기가 띄운 "
          "프로세스를 줄이도록 안내할 뿐, 앱은 프로세스를 끄지 않아요.",
          "When this computer's memory pressure reaches warning or higher, connected agents are told. It "
          "only guides agents to cut back processes they started; the app stops no processes.");
    case MacSettingsInfoKey::agentThresholds:
      return copy.text(
          "주의는 대화마다 한 번 알려요. 부족은 공간이 더 줄어들면 다시 알릴 수 있어요.",
          "At the caution level, each conversation is told once. At the low level, it can be told "
          "again if space shrinks further.");
    case MacSettingsInfoKey::mainAnimal:
      return copy.text("비우기 화면, 상태 아이콘, 앱 아이콘에 보여요.",
                       "Shown on the Clean screen, as the status icon, and as the app's icon.");
  }
  return {};
}
