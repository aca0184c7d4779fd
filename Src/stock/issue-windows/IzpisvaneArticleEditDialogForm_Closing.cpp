#include "Src/stock/issue-windows/IzpisvaneArticleEditDialogForm.h"

#include "Library/dialogs/MemoDialog.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/customers/record/Customer.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/stock/issue-windows/IzpisvaneParamsDialogForm.h"
#include "Src/stock/issues/PharmacyOrderIssue.h"
#include "Src/verification/packs/PackOperations.h"
#include "Src/verification/PackScanning.h"

bool TIzpisvaneArticleEditDialogForm::CloseQuery(int& Result)
{
    const bool HasChanges = FDocument.IsModified() || FPacksScanned;
    if (Result != mrOk && !FReopened)
        return !HasChanges || (FDocument.IsNew() && Rows.IsEmpty()) ||
               ConfirmWithCare(
                   "Направили сте промени в изписването. \r\nЗа да бъдат отразени, трябва да ги потвърдите!\r\nВ "
                   "противен случай няма да бъдат записани.\r\nСигурни ли сте, че желаете да откажете промените?");

    for (const QString& Why : {FDocument.CheckInventoryMode(), FDocument.CheckCentralLock()})
        if (!Why.isEmpty()) {
            ShowInfo(Why);
            return false;
        }
    Result = mrOk;
    return !WantsToScanMore() && (FOrder ? SendToChain() : SaveDocument());
}

// False for goods that another pharmacy of the firm gets to sell: if their packs were given out here, they
// would be refused there.
bool TIzpisvaneArticleEditDialogForm::VerifiesPacks() const
{
    const bool StaysInFirm = FDocument.CustomerID.isNull() || FDocument.IsForOwnCompany();
    return IsEMVSVerifyOn(pdInvCor) && (FDocument.GetEMVSProductStateID() != psSupplied || !StaysInFirm);
}

// Packs are scanned only while the document can change. Once a protocol has become a sale, they belong to
// that sale; after a transfer they stand on another shelf.
bool TIzpisvaneArticleEditDialogForm::WantsToScanMore() const
{
    return VerifiesPacks() && !FReadOnly && FDocument.GetMissingEMVSPacks().WantsToScan();
}

bool TIzpisvaneArticleEditDialogForm::SaveDocument()
{
    FDocument.WantsInvoice = cbPrintInvoice->isChecked() && !FDocument.HasInvoice() && FDocument.HasLines();
    if (FDocument.WantsInvoice && !PrepareInvoice())
        return false;
    bool Remains = false;
    try {
        Remains = FDocument.Save();
    } catch (const EWrongDay& Wrong) {
        ShowError(Wrong.Message());
        return TIzpisvaneParamsDialogForm(FDocument).ShowModal() == mrOk && SaveDocument();
    }
    FPacksScanned = false;
    ShowDocument();
    return !Remains || SendEMVSOperations();
}

// False when the user stays to put packs right.
bool TIzpisvaneArticleEditDialogForm::SendEMVSOperations()
{
    if (!VerifiesPacks() || !FDocument.HasEMVSArticles())
        return true;
    const bool WasAsked = std::exchange(FReopened, true);
    SendEMVSPendingPacks(pdInvCor, FDocument.ID, FDocument.GetEMVSProductStateID());
    FDocument.Load(FDocument.ID);
    ShowDocument();
    QStringList Failed;
    for (const TIzpisvaneArticle& Article : FDocument.Articles)
        Failed += DescribeFailedPacks(Article.ArticleName, Article.EMVSInfo);
    return WasAsked || Failed.isEmpty() ||
           !ConfirmStaying("Съществуват верифицирани позиции с предупреждения:\r\n\r\n" +
                           Failed.join("\r\n") +
                           "\r\n\r\nЖелаете ли да останете в документа и да коригирате данните?");
}

bool TIzpisvaneArticleEditDialogForm::PrepareInvoice()
{
    const auto HasInvoiceData = [this] {
        TCustomer Customer;
        return Customer.Load(FDocument.CustomerID.toInt()) && Customer.HasInvoiceData();
    };
    if (!HasInvoiceData()) {
        ShowInfo("Не са въведени данни за издаване на фактура за клиента!");
        EditInvoiceData();
    }
    return HasInvoiceData() && BeginInvoiceNumbering();
}

void TIzpisvaneArticleEditDialogForm::EditInvoiceData()
{
    TCustomer Customer;
    if (!Customer.Load(FDocument.CustomerID.toInt()) || Customer.ID() == DefaultCustomerID)
        throw EError("Фактура се издава на клиент с име. Изберете го в данните на протокола.");
    if (Customer.CompanyName().isEmpty() && Customer.CompanyAddress().isEmpty()) {
        Customer.SetCompanyName(Customer.Name());
        Customer.SetCompanyAddress(Customer.Address());
    }
    if (Customer.EditPatientData(cpInvoice, false, {}, this))
        LogGDPREvent(GetCurrentUserID(), Customer.ID(), gaChanged);
}

void TIzpisvaneArticleEditDialogForm::acDeleteInvoiceExecute()
{
    if (!ConfirmWithCare(
            Format("Сигурни ли сте, че желаете да изтриете вътрешната фактура %s към изписване номер %d ?",
                   {FDocument.InnerInvoiceNo.toString(), FDocument.DocumentNo})))
        return;
    FDocument.DeleteInvoice();
    cbPrintInvoice->setChecked(false);
    ShowDocument();
    ShowInfo(Format("Вътрешната фактура към изписване номер %d е изтрита!", {FDocument.DocumentNo}));
}

static bool IsOrderServed(int OrderID)
{
    try {
        return GetPharmacyOrderDetails(OrderID).OrderStatusID == ServedPharmacyOrder;
    } catch (const EError&) {
        RaiseBehind(
            "Не е сигурно дали стоката е изпратена. Опитайте отново: изпратената вече стока не тръгва втори "
            "път.\r\n\r\n");
    }
}

bool TIzpisvaneArticleEditDialogForm::SendToChain()
{
    if (!FDocument.HasLines())
        throw EError("Няма избрани позиции, които да бъдат включени в трансфер!");
    if (!InputQueryDlg("Въведете забележка", "Забележка", FOrder->StoreOperatorRemark))
        return false;
    FOrder->StoreOperatorRemark.truncate(2000);
    TCentralTransferReply Reply;
    try {
        Reply = ProcessCentralTransfer(ETransferAction::Ship, BuildCentralTransfer(FDocument, *FOrder));
    } catch (const EError& Failure) {
        if (!Failure.MayBeDone())
            throw;
        Reply.Messages = {Failure.Message()};
    }
    if (!Reply.IsDone) {
        // The chain may have served the order all the same: its answer was lost now or earlier, or another
        // workstation was quicker.
        const bool IsServed = IsOrderServed(FOrder->OrderID);
        ShowLines(IsServed ? "Изпълнена заявка" : "Неосъществен трансфер",
                  QStringList(IsServed ? "Стоката по тази заявка вече е изпратена. Протоколът е в списъка с "
                                         "изписвания."
                                       : "Трансферът не е осъществен.") +
                      Reply.Messages);
        return IsServed;
    }
    FOrder->SrcDocID = Reply.SrcDocID;
    const QString Done =
        Format("Генериран е трансфер на стока със следните параметри:\r\nСклад : Протокол за изписване "
               "номер %d\r\nОбект-получател : Доставка номер %d\r\nСт-ст: %.2f лв.",
               {Reply.SrcDocumentNo, Reply.DestDocumentNo, Reply.TotalAmount});
    if (Reply.Messages.isEmpty())
        ShowInfo(Done);
    else
        ShowLines("Информация за трансфер", QStringList{Done, ""} + Reply.Messages);
    return true;
}
