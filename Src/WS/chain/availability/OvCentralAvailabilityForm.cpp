#include "Src/WS/chain/availability/OvCentralAvailabilityForm.h"

#include "Src/WS/chain/availability/AvailabilityCheck.h"

TOvCentralAvailabilityForm::TOvCentralAvailabilityForm(const QString& ArticleName, TMemTable& Rows)
    : TGridForm("Наличности - " + ArticleName)
{
    dgrAvailabilityData->SetDataSet(&Rows);
    dgrAvailabilityData->OnCell = [](TGridCell& Cell) {
        const QColor Bad(255, 170, 170), Good(210, 255, 210);
        if (Cell.Is("OBJECT_STATE"))
            Cell.Background = Cell["OBJECT_STATE"] == "OK" ? Good : Bad;
        else if (Cell.Column.Field.startsWith("PACK_QUANTITY_LEFT") &&
                 Cell[Cell.Column.Field].toDouble() == 0)
            Cell.Background = Bad;
    };
    ServeGrid(dgrAvailabilityData);
    Lay({{dgrAvailabilityData}, {acClose}});
    FitToColumns();
    FormStore.RestorePlacement();
}

void ShowCentralAvailability(const QString& ArticleName, const TCentralStock& Stock)
{
    TFieldDefs Fields{{"PHARM_NAME", TFieldType::String, 100}, {"OBJECT_STATE", TFieldType::String, 100}};
    for (const char* No : {"1", "2", "3"})
        Fields.insert(Fields.end(), {{QString("PACK_QUANTITY_LEFT") + No, TFieldType::Float},
                                     {QString("SALE_PRICE") + No, TFieldType::Float},
                                     {QString("EXPIRY_DATE") + No, TFieldType::String, 20}});
    TMemTable Rows(Fields);
    Rows.Open();
    for (const TCentralStockRow& Row : Stock) {
        QVariantList Values{Row.PharmName, Row.ObjectState};
        for (const auto& Store : Row.Stores)
            Values += {Store.Packs, Store.SalePrice, Store.ExpiryDate};
        Rows.AppendRow(Values);
    }
    Rows.First();
    TOvCentralAvailabilityForm(ArticleName, Rows).ShowModal();
}
