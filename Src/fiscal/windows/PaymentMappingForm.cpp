#include "Src/fiscal/windows/PaymentMappingForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/fiscal/communicator/DevicePayments.h"
#include "Src/fiscal/receipts/PaymentMapping.h"

#include <QComboBox>
#include <QLineEdit>

namespace {

QComboBox* DevicePaymentList(int N18FDDeviceType, int Chosen)
{
    bool HasKeyPad = false;
    const TFiscalDeviceType Family = N18DeviceTypeToFamily(N18FDDeviceType, HasKeyPad);
    auto* List = new QComboBox;
    List->addItem("по подразбиране", -1);
    for (int Index = 0; Index < FDPaymentIndexCount; ++Index)
        List->addItem(QString::number(Index) +
                          (N18FDDeviceType == 0 ? "" : " - " + GetFDPaymentName(Index, Family, HasKeyPad)),
                      Index);
    if (List->findData(Chosen) < 0)
        List->addItem(QString::number(Chosen), Chosen);
    List->setCurrentIndex(List->findData(Chosen));
    return List;
}

} // namespace

TPaymentMappingForm::TPaymentMappingForm(int N18FDDeviceType) : TTVNForm("Видове плащания в устройството")
{
    const TPaymentMappings Mappings = TPaymentMappings::Load();
    TLayoutRows Rows;
    // Cash and the bank have their fixed payments, and a mixed one goes by its parts.
    for (const auto& [Name, ID] : FillKeyedListsFromQuery(
             "SELECT ID, NAME FROM N_PAYMENT_TYPE WHERE ID NOT IN (1, 5, 14) ORDER BY ID", "ID", "NAME")) {
        const TPaymentType Type{ID};
        const TFDPaymentTypeMapping* Mapping = Mappings.Find(Type);
        const TRow Row{Type, DevicePaymentList(N18FDDeviceType, Mapping ? Mapping->DeviceIndex : -1),
                       new QLineEdit(Mapping ? Mapping->Text : QString())};
        Row.Index->setObjectName(QString("cbxPayment%1").arg(ID));
        Row.Text->setObjectName(QString("edText%1").arg(ID));
        Row.Text->setPlaceholderText("текст за стар апарат");
        Row.Text->setMinimumWidth(fontMetrics().averageCharWidth() * 24);
        FRows += Row;
        Rows.push_back({Name + ":", Row.Index, Row.Text});
    }
    Rows.push_back({acConfirm, acCancel});
    Lay(Rows);
}

void TPaymentMappingForm::acConfirmExecute()
{
    TPaymentMappings Mappings;
    for (const TRow& Row : std::as_const(FRows))
        if (const int Index = Row.Index->currentData().toInt(); Index >= 0)
            Mappings.Items += TFDPaymentTypeMapping{Row.PaymentType, Index, Row.Text->text()};
    Mappings.Save();
    CloseWith(mrOk);
}
