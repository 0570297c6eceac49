#include "TidewellUI/Dashboard/Pages/SystemDataPage.h"

#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/SystemData/MacSystemDataModel.h"
#include "TidewellUI/SystemData/MacSystemDataView.h"
#include "views/Views.h"

View SystemDataPage::body(ViewContext& context) const {
  MacSystemDataModel& model = *dashboard->models.systemData;
  const OngoingFileWork& ongoingWork = *dashboard->models.ongoingWork;
  context.observe(model);
  context.observe(ongoingWork);
  context.observe(*dashboard->state);

  const auto accessSettings = dashboard->checkFlow->accessSettings();
  const auto refreshDisk = [flow = dashboard->checkFlow] { flow->refreshDiskSnapshot(); };
  return MacSystemDataView{
             .facts = {.phase = *model.phase,
                       .pieces = *model.pieces,
                       .progress = *model.progress,
                       .isMeasuringOtherAppData = *model.isMeasuringOtherAppData,
                       .disks = DiskCapacitySnapshot::of(*model.disks),
                       .rows = {.checkAlsoLooksAtDeveloperTools = dashboard->models.isDeveloperID,
                                .showsFullDiskAccessGuidance = accessSettings != nullptr}},
             .actions = {.onBack = dashboard->wayBack(),
                         .onMeasureAgain =
                             [&model, refreshDisk] {
                               refreshDisk();
                               model.measure();
                             },
                         .onCheck =
                             [dashboard = dashboard] {
                               dashboard->models.coordinator->select(MacDashboardSection::dashboard);
                               dashboard->checkFlow->beginStorageCheck();
                             },
                         .onMeasureOtherAppData = [&model] { model.measureOtherAppData(); },
                         .onOpenPrivacySettings = accessSettings,
                         .checkObstacle = ongoingWork.obstacleText(FileWork::check, copy)},
             .copy = copy}
         | onAppear([&model, refreshDisk] {
             refreshDisk();
             model.startIfNeeded();
           });
}
