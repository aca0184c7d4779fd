#include "Src/counter/people/PatientPrescriptionsInfoForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/shared-ui/forms/ActionStates.h"

namespace {

TGridColumns EarlierSalesColumns(EEarlierSales Mode)
{
    if (Mode == EEarlierSales::Free)
        return {
            {"SALE_DATE", "Продажба|Дата", 15, "dd.mm.yyyy hh:nn"},
            {"ITEMS_COUNT", "Продажба|Брой позиции", 9},
            {"SALE_TOTAL", "Продажба|Обща ст-ст", 10, "0.00"},
            {"INVOICE_NO", "Фактура|Номер", 11, "0000000000"},
            {"INVOICE_DATE", "Фактура|Дата", 10, "dd.mm.yyyy"},
            {"PRESCRIPTION_NO", "Рецепта|Номер", 8},
            {"PRESCRIPTION_DATE", "Рецепта|Дата", 10},
            {"DOCTOR_UIN", "Лекар|Уин", 11},
            {"DOCTOR_PRACTICE_NO", "Лекар|Практика номер", 11},
        };
    TGridColumns Columns{
        {"SALE_DATE", "Рецепта|Дата на изп.", 10, "dd.mm.yyyy"},
        {"PRESCRIPTION_NO", "Рецепта|Номер", 6},
        {"PRESCRIPTION_DATE", "Рецепта|Rp. дата", 10},
        {"PRESCRIPTION_TYPE_NAME", "Рецепта|Тип", 18},
    };
    if (Mode == EEarlierSales::OfFund) {
        Columns.emplace_back("PRESCRIPTION_PART_ID", "Рецепта|Част", 5,
                             PickList({{0, ""}, {1, "A"}, {2, "B"}, {3, "C"}}));
        Columns.emplace_back("S_INDEX", "Рецепта|S-Отрязък", 9, CheckBox());
    }
    for (const QString Place : {"1", "2", "3"}) {
        const QString Drug = "Лекарство " + Place;
        Columns.emplace_back("MKB" + Place, Drug + "|МКБ", 5);
        Columns.emplace_back("NZOK_CODE" + Place, Drug + "|НЗОК код", 6);
        Columns.emplace_back("PRESCRIBED_QUANTITY" + Place, Drug + "|Предп. кол.", 6);
        Columns.emplace_back("GIVEN_QUANTITY" + Place, Drug + "|Отп. кол.", 5);
    }
    Columns.emplace_back("DOCTOR_UIN", "Лекар|УИН", 11);
    Columns.emplace_back("DOCTOR_PRACTICE_NO", "Лекар|Практика No.", 11);
    return Columns;
}

// Follows the order of EEarlierSales.
const char* const EarlierSalesSelects[] = {
    R"(SELECT FIRST (:LIMIT) SP.*, IIF(S1.S_INDEX > 0, 'T', 'F') S_INDEX
       FROM SP_GET_PATIENT_PRESCR_INFO(:CUSTOMER_ID) SP
       LEFT JOIN SALE_EXT_INFO S1 ON S1.ID = SP.SALE_ID)",
    "SELECT FIRST (:LIMIT) * FROM SP_GET_CUSTOMER_SALES_INFO(:CUSTOMER_ID)",
    "SELECT FIRST (:LIMIT) * FROM SP_GET_PATIENT_PRESCR_INFO1(:CUSTOMER_ID)",
};

} // namespace

TPatientPrescriptionsInfoForm::TPatientPrescriptionsInfoForm(int CustomerID, EEarlierSales Mode,
                                                             QWidget* Owner)
    : TGridForm("Изпълнени рецепти на пациент " + GetCustomerName(CustomerID), Owner),
      FCustomerID(CustomerID),
      FMode(Mode),
      qryData(CreateQuery({})),
      dgrData(TakeControl("dgrData", new TGrid(EarlierSalesColumns(Mode))))
{
    qryData->KeyFields = "SALE_ID";
    dgrData->SetDataSet(qryData.get());
    dgrData->OnSort = [this](const QString&) { LoadSales(); };
    ServeGrid(dgrData);
    if (Mode == EEarlierSales::OfFund)
        dgrData->OnCell = [](TGridCell& Cell) {
            Cell.Background = PrescriptionColour(TFundBlank(Cell["PRESCRIPTION_TYPE_ID"].toInt()),
                                                 Cell["PRESCRIPTION_PART_ID"].toInt());
            if (!Cell.Background.isValid() && Cell["IS_STORNED"] == "T")
                Cell.Background = QColor(255, 170, 170);
            Cell.Font.setStrikeOut(Cell["IS_STORNED"] == "T");
        };

    edLastXPrescriptions->SetValue(10);
    edLastXPrescriptions->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    edLastXPrescriptions->OnConvert = [this](const QString& Typed) {
        if (Typed.toInt() > 0)
            return Typed.toInt();
        edLastXPrescriptions->SetValue(edLastXPrescriptions->Value());
        throw EError("Въведете цяло число, по-голямо от 0!");
    };
    edLastXPrescriptions->OnValueChanged = [this](const QVariant&, const QVariant&) { LoadSales(); };
    if (Mode != EEarlierSales::OfFund)
        FormStore.OnGetKey = [Mode](QString& Key) { Key += QString("_Type%1").arg(int(Mode)); };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        R.Write("LastXPrescriptions", edLastXPrescriptions->Value().toInt());
    };
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        edLastXPrescriptions->SetValue(std::max(1, R.Read("LastXPrescriptions", 10)));
    };

    EnableWhen({acConfirm}, [this] { return qryData->IsOpen() && !qryData->IsEmpty(); });
    Lay({{dgrData}, {"Ограничи показаните до ", edLastXPrescriptions, "рецепти"}, {acConfirm, acClose}});
    dgrData->setFocus();
    FitToColumns();
}

void TPatientPrescriptionsInfoForm::LoadSales()
{
    const QStringList Order = dgrData->SortExpressions() << "SALE_DATE DESC";
    qryData->SetSql(EarlierSalesSelects[int(FMode)] + ("\r\nORDER BY " + Order.join(", ")));
    qryData->SetParam("LIMIT", edLastXPrescriptions->Value());
    qryData->SetParam("CUSTOMER_ID", FCustomerID);
    qryData->IsOpen() ? qryData->Refresh() : qryData->Open();
}

void TPatientPrescriptionsInfoForm::acConfirmExecute()
{
    SelectedSaleID = qryData->Field("SALE_ID").AsInteger();
    CloseWith(mrOk);
}

int ExecutePatientPrescriptionsInfo(int CustomerID, EEarlierSales Mode)
{
    TPatientPrescriptionsInfoForm Form(CustomerID, Mode);
    Form.ShowModal();
    return Form.SelectedSaleID;
}

QColor PrescriptionColour(TFundBlank Blank, int PartID)
{
    static const QList<QColor> OfParts{{245, 216, 197}, {245, 216, 197}, {249, 213, 226}, {213, 226, 249}};
    switch (Blank) {
    case fbYellow:
        return {255, 255, 215};
    case fbGreen:
        return {210, 255, 210};
    case fbChronic:
        return OfParts.value(PartID);
    default:
        return {};
    }
}
