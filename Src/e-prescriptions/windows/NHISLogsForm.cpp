#include "Src/e-prescriptions/windows/NHISLogsForm.h"

#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/e-prescriptions/messages/NHISCalls.h"
#include "Src/e-prescriptions/windows/PrescriptionPreview.h"

namespace {

TPickList NHISEventNames()
{
    const std::pair<QString, QString> Kinds[]{{"P003", "Търсене на е-рецепта (P003)"},
                                              {"P004", "Намерени е-рецепти (P004)"},
                                              {"P005", "Отпускане (P005)"},
                                              {"P006", "Прието отпускане (P006)"},
                                              {"P011", "Анулиране на отпускане (P011)"},
                                              {"P012", "Прието анулиране (P012)"},
                                              {"P099", "Отказ (P099)"},
                                              {"PB003", "Търсене на рецептурна книжка (PB003)"},
                                              {"PB004", "Рецептурна книжка (PB004)"},
                                              {"PB099", "Отказ (PB099)"},
                                              {"echo_P005", "Пробно отпускане (P005)"},
                                              {"echo_P006", "Успешна проба (P006)"},
                                              {"echo_P099", "Отказана проба (P099)"},
                                              {"preview", "Преглед на е-рецепта"},
                                              {"epk_preview", "Преглед на рецептурна книжка"},
                                              {"", "Друго съобщение"}};
    TPickList Names;
    for (const auto& [Kind, Name] : Kinds)
        Names.emplace_back(NHISEventID(Kind), Name);
    return Names;
}

} // namespace

TNHISLogsForm::TNHISLogsForm() : TGridForm("Събития по НЗИС комуникацията")
{
    FEvents = CreateQuery(R"(SELECT L.ID, L.LOG_DATE, L.EVENT_ID, U.NAME USER_NAME
                             FROM NHIS_LOG L
                             LEFT JOIN APP_USER U ON U.ID = L.USER_ID
                             WHERE L.LOG_DATE >= :FROM AND L.LOG_DATE < :UNTIL
                             ORDER BY L.ID DESC)");
    for (QDateTimeEdit* Day : {dtpStartDate, dtpEndDate}) {
        Day->setDate(N18Date());
        connect(Day, &QDateTimeEdit::dateChanged, this, [this] { Guarded([this] { LoadEvents(); }); });
    }
    LoadEvents();
    dgrEvents->Change("EVENT_ID", PickList(NHISEventNames()));
    dgrEvents->SetDataSet(FEvents.get());
    ServeGrid(dgrEvents);
    acDetails->OnUpdate = [this] { acDetails->setEnabled(!FEvents->IsEmpty()); };
    Lay({{"От дата:", dtpStartDate, "до:", dtpEndDate},
         {dgrEvents},
         {acDetails, acFilter, acExport, acClose}});
    FitToColumns();
    dgrEvents->setFocus();
}

void TNHISLogsForm::LoadEvents()
{
    FEvents->Close();
    FEvents->SetParam("FROM", dtpStartDate->date());
    FEvents->SetParam("UNTIL", dtpEndDate->date().addDays(1));
    FEvents->Open();
}

void TNHISLogsForm::acDetailsExecute()
{
    ShowNHISMessageDetails(GetQueryValue("SELECT EVENT_XML FROM NHIS_LOG WHERE ID = :ID",
                                         {{"ID", FEvents->Field("ID").AsInteger()}})
                               .toString());
}

void ShowNHISLogs()
{
    TNHISLogsForm().ShowModal();
}
