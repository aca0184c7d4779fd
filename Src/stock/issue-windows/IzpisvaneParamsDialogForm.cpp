#include "Src/stock/issue-windows/IzpisvaneParamsDialogForm.h"

#include "Library/dialogs/DVDialog.h"
#include "Platform/forms/FormPart.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/customers/Customers.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/lookups/MisplacedScans.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

constexpr int IssueRemarkLength = 2000;

class TSespaInvCorDialog : public TDVDialog {
public:
    PARAMETER(int, SespaInvCorTypeID, "Тип протокол :", 0,
              FillKeyedListsFromQuery(
                  "SELECT ID, NAME FROM N_SESPA_INV_COR_TYPE WHERE DOCUMENT_TYPE <= :LAST ORDER BY ID", "ID",
                  "NAME", {{"LAST", GeneralOptions->WholeSalerMode() ? 2 : 1}}));
    PARAMETER(QString, CountryCode, "Код страна :");

    TSespaInvCorDialog() : TDVDialog("Данни СЕСПА") {}
};

// Customer 0 stands for the patient of prescriptions that nobody has named yet.
bool IsNobody(const QVariant& CustomerID)
{
    return CustomerID.toInt() == 0;
}

} // namespace

TIzpisvaneParamsDialogForm::TIzpisvaneParamsDialogForm(TIzpisvane& Document, QWidget* Owner)
    : TTVNForm(Document.GetCaption(), Owner),
      FDocument(Document),
      FEntered(Document),
      FNeedsCustomer(!N18Mode && (Document.Kind == ikSample || Document.Kind == ikProtocol))
{
    edDocumentNo->setText(QString::number(Document.DocumentNo));
    edDocumentNo->setEnabled(false);
    dtpDate->setDate(Document.DocumentDate.date());
    dtpDate->setToolTip("Дата на изписване");
    memRemark->setPlainText(Document.Remark);
    memRemark->setTabChangesFocus(true);
    memRemark->setToolTip("Забележка към изписването");
    SetUpReason();

    SetCustomer(N18Mode && Document.CustomerID.isNull() ? DefaultCustomerID : Document.CustomerID);
    edCustomerName->setToolTip(TypedCustomerHint);
    edCustomerName->setProperty(TakesCodes, true);
    edCustomerName->OnValueChanged = [this](const QVariant&, const QVariant& Typed) {
        TCustomer Customer;
        SetCustomer(Customer.LoadByIDBarcodeOrName(Typed.toString()) ? Customer.ID() : FEntered.CustomerID);
    };
    acSelectCustomer->setToolTip("Избор на клиент (F1)");

    const bool IsFixed = Document.Loyalty && !Document.IsNew();
    for (QWidget* Each : std::initializer_list<QWidget*>{dtpDate, edCustomerName, cbxReason, memRemark})
        Each->setEnabled(Each->isEnabled() && !IsFixed);
    acSelectCustomer->setVisible(FNeedsCustomer && !IsFixed);
    acSespaData->setVisible(Document.Kind == ikProtocol);
    edCustomerName->setVisible(FNeedsCustomer);
    cbxReason->setVisible(Document.IsNZOK);

    TLayoutRows Rows{{"Номер:", edDocumentNo, "Дата:", dtpDate}};
    if (FNeedsCustomer)
        Rows.push_back({"Клиент:", edCustomerName, SideButton(acSelectCustomer)});
    if (Document.IsNZOK)
        Rows.push_back({"Причина:", cbxReason});
    Rows.push_back({"Забележка:", memRemark});
    Rows.push_back({acSespaData, acOk, acCancel});
    Lay(Rows);
    if (FNeedsCustomer)
        edCustomerName->setFocus();
    else
        memRemark->setFocus();
}

void TIzpisvaneParamsDialogForm::SetUpReason()
{
    const TIssueKind Kind = FDocument.Kind;
    for (const TKeyItem& Reason :
         FillKeyedListsFromQuery("SELECT ID, NAME FROM N_INV_COR_REASON ORDER BY ID", "ID", "NAME"))
        if (Reason.Key != irDeliveryCorrection &&
            (Reason.Key != irDestroyed || Kind != ikProtocol || FDocument.ReasonID == irDestroyed))
            cbxReason->AddKeyItem(Reason.Text, Reason.Key);
    cbxReason->SetKeyValue(FDocument.IsNZOK && Kind == ikWriteOff ? irDestroyed : FDocument.ReasonID);
    cbxReason->setEnabled(Kind != ikWriteOff && Kind != ikShortage);
    connect(cbxReason, &QComboBox::currentTextChanged, cbxReason, &QWidget::setToolTip);
}

void TIzpisvaneParamsDialogForm::SetCustomer(const QVariant& ID)
{
    FEntered.CustomerID = ID;
    edCustomerName->setText(IsNobody(ID) ? QString() : GetCustomerName(ID.toInt()));
    setWindowTitle(FEntered.IsForOwnCompany() ? FEntered.GetAltCaption() : FEntered.GetCaption());
}

void TIzpisvaneParamsDialogForm::acSelectCustomerExecute()
{
    if (int ID = FEntered.CustomerID.toInt(); SelectClientByEGN(ID)) {
        SetCustomer(ID);
        edCustomerName->setFocus();
        focusNextChild();
    }
}

void TIzpisvaneParamsDialogForm::acSespaDataExecute()
{
    TSespaInvCorDialog Dialog;
    Dialog.SespaInvCorTypeID = FEntered.SespaInvCorTypeID;
    Dialog.CountryCode = FEntered.CountryCode;
    if (Dialog.Execute()) {
        FEntered.SespaInvCorTypeID = Dialog.SespaInvCorTypeID;
        FEntered.CountryCode = Dialog.CountryCode;
    }
}

void TIzpisvaneParamsDialogForm::acOkExecute()
{
    if (FNeedsCustomer && IsNobody(FEntered.CustomerID)) {
        ShowInfo("Въведете име на клиент/пациент.");
        return edCustomerName->setFocus();
    }
    FEntered.Remark = memRemark->toPlainText();
    if (FEntered.Remark.size() > IssueRemarkLength || !FitsWin1251(FEntered.Remark))
        throw EError(
            Format("Забележката може да има до %d знака, на кирилица или латиница.", {IssueRemarkLength}));

    // A document that was paid at once moves its day of payment along with its date.
    const QDate Day = dtpDate->date();
    const bool IsPaidAtOnce = FDocument.InvPaymentDate == FDocument.DocumentDate.date();
    FEntered.InvPaymentDate = IsPaidAtOnce ? Day : std::max(Day, FDocument.InvPaymentDate);
    FEntered.DocumentDate.setDate(Day);
    FEntered.ReasonID = std::max(cbxReason->KeyValue(), 0);
    static_cast<TIssueHeader&>(FDocument) = FEntered;
    CloseWith(mrOk);
}
