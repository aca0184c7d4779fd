#include "Src/nomenclatures/parcels/ParcelsNomForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

TParcelsNomForm::TParcelsNomForm(QWidget* Owner)
    : TGridForm("Партиди", Owner), FParcels(CreateQuery(R"(
          SELECT P.ID, P.ARTICLE_ID, A.CYR_NAME, P.PARCEL_NO, P.EXPIRY_DATE, P.IS_BLOCKED,
                 (SELECT SUM(QUANTITY_LEFT) FROM DELIVERY_ITEM WHERE PARCEL_ID = P.ID) * 1E0
                     / (SELECT MAX(FACTOR) FROM MEASURE WHERE ARTICLE_ID = A.ID) PACKS_LEFT
          FROM ARTICLE A
          JOIN PARCEL P ON P.ARTICLE_ID = A.ID
          ORDER BY A.CYR_NAME)"))
{
    FParcels->KeyFields = "ID";
    dgrParcels->SetDataSet(FParcels.get());
    dgrParcels->OnCell = [](TGridCell& Cell) {
        if (Cell["IS_BLOCKED"] == "T")
            Cell.Colour = Qt::red;
    };
    for (TAction* Action : {acBlock, acFree})
        Action->OnUpdate = [this, Action] {
            Action->setEnabled(!FParcels->IsEmpty() &&
                               FParcels->Field("IS_BLOCKED").AsBoolean() == (Action == acFree));
        };
    ServeGrid(dgrParcels);
    Lay({{Toolbar({acBlock, acFree, nullptr, acFilter, acColumns, nullptr, acExport, acPrint})},
         {dgrParcels},
         {acClose}});
    FitToColumns();
    FormStore.RestorePlacement();
    dgrParcels->setFocus();
    dgrParcels->SetCurrentField("CYR_NAME");
    FParcels->Open();
}

void TParcelsNomForm::SetBlocked(bool Blocked)
{
    int Changed = 0;
    ChangeDatabase({lkStock}, [&] {
        Changed = ExecSQL("UPDATE PARCEL SET IS_BLOCKED = :BLOCKED WHERE ID = :ID",
                          {{"BLOCKED", Blocked}, {"ID", FParcels->Field("ID").Value()}});
    });
    FParcels->Refresh();
    if (Changed == 0)
        throw EError("Друго работно място междувременно поправи номера или срока на тази партида. "
                     "Намерете я отново в списъка.");
}

void TParcelsNomForm::PrintRows()
{
    PreviewList("Партиди", TNomenclatureReportContext::Parcels, ServedGrid());
}
