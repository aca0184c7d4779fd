#include "Src/core/files/SavedFile.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/documents/RecoveryCheck.h"
#include "Src/shared-ui/choosing/DocumentNo.h"
#include "Src/stock/issue-windows/IzpisvaneArticleEditDialogForm.h"
#include "Src/stock/issue-windows/IzpisvaneParamsDialogForm.h"
#include "Src/stock/issues/PharmacyOrderIssue.h"
#include "Src/stock/issues/ProtocolToSale.h"
#include "Src/stock/Stock.h"

#include <QDir>

TIssueHooks IssueHooks;

namespace {

std::optional<TDocumentNo> SelectIssueNo(const TIzpisvane& Document)
{
    return SelectDocumentNo({
        .Caption = Document.GetCaption(),
        .Key = "InvCorSelect",
        .Sql = R"(SELECT IC.DOCUMENT_NO, IC.DOCUMENT_DATE, C.NAME, IC.REMARK
                  FROM INV_COR IC
                  LEFT JOIN CUSTOMER C ON C.ID = IC.CUSTOMER_ID
                  WHERE IC.DOCUMENT_TYPE_ID = :TYPE
                  ORDER BY IC.DOCUMENT_NO DESC)",
        .Params = {{"TYPE", Document.Type().ID}},
        .Columns = {{"DOCUMENT_NO", "Номер", 8},
                    {"DOCUMENT_DATE", "Дата", 11, "dd.mm.yyyy"},
                    {"NAME", "Клиент", 30},
                    {"REMARK", "Забележка", 40}},
        .KeyField = "DOCUMENT_NO",
    });
}

void EditIssueLines(TIzpisvane& Document, const std::function<void()>& OnChanged = {})
{
    TIzpisvaneArticleEditDialogForm Editor(Document);
    Editor.OnChanged = OnChanged;
    if (Editor.ShowModal() != mrOk || Document.IsNew())
        return;
    if (AppOptions->UseRecoveryCheck())
        SaveDocumentCountsSnapshot();
    Editor.Rows.Print();
}

void OpenStoredIssue(TIzpisvane& Document, int ID)
{
    SettleInterruptedProtocolSales();
    Document.Load(ID);
    if (!Document.MayBeEdited())
        return TIssueRows(Document).Print();
    if (TIzpisvaneParamsDialogForm(Document).ShowModal() != mrOk)
        return;
    Document.SaveHeader();
    Document.Load(ID); // loaded again, for the sale prices on the new date
    EditIssueLines(Document);
}

QString IssueRecoverFile(const TIzpisvane& Document)
{
    return QDir(AppOptions->BackupFolder()).filePath(Format("IssueAutoRecover%d.rci", {Document.Type().ID}));
}

bool Resume(TIzpisvane& Document, TKeptWork& Kept)
{
    if (NumberOfSaved(Kept, "Последното изписване е било записано преди прекъсването, с номер %d.\r\n"
                            "Не го въвеждайте отново."))
        return false;
    return Kept.Resume("Внимание: Съществува съхранена информация за незавършено изписване!\r\n"
                       "Вероятно това е в резултат на срив в електрическата мрежа по време на въвеждането му."
                       "\r\n\r\nЖелаете ли да продължите въвеждането на изписването от момента преди срива?",
                       [&](const QString& FileName) { Document.ReadRecoverFile(FileName); });
}

void EnterIssue(TIzpisvane& Document, TKeptWork& Kept)
{
    Document.RecoverFile = Kept.FileName();
    Kept.Begin(AppOptions->SaleAutoSaveIntervalInSeconds(), [&](const QString& FileName) {
        if (Document.IsNew())
            Document.HasLines() ? Document.WriteRecoverFile(FileName) : void(QFile::remove(FileName));
    });
    EditIssueLines(Document, [&] { Kept.Changed(); });
    DropRecoverFile(Kept);
}

void IssueGoods(TIssueKind Kind, bool IsNZOK)
{
    TIzpisvane Document(Kind, IsNZOK);
    TKeptWork Kept(IssueRecoverFile(Document));
    if (Resume(Document, Kept)) {
        Document.DocumentNo = Document.GetNextDocumentNo();
        if (Document.DocumentDate.date() != N18Date() && // today's goods would be refused on an earlier day
            TIzpisvaneParamsDialogForm(Document).ShowModal() != mrOk)
            return; // the kept document goes on waiting
        return EnterIssue(Document, Kept);
    }
    const auto Chosen = SelectIssueNo(Document);
    if (!Chosen)
        return;
    if (!Chosen->IsNew)
        return OpenStoredIssue(Document, Document.FindIDByDocumentNo(Chosen->No));
    Document.DocumentNo = Document.GetNextDocumentNo();
    if (TIzpisvaneParamsDialogForm(Document).ShowModal() == mrOk)
        EnterIssue(Document, Kept);
}

} // namespace

// clang-format off
void DiscardArticles()                { IssueGoods(ikWriteOff, false); }
void DiscardArticlesNZOK()            { IssueGoods(ikWriteOff, true); }
void DiscardSamples()                 { IssueGoods(ikSample, false); }
void DiscardWithProtocol()            { IssueGoods(ikProtocol, false); }
void DiscardWithProtocolNZOK()        { IssueGoods(ikProtocol, true); }
void DiscardMissingArticles()         { IssueGoods(ikShortage, false); }
void DiscardMissingArticlesNZOK()     { IssueGoods(ikShortage, true); }
// clang-format on

bool IssueLoyaltyGoods(int CustomerID, double& Points, bool IsNZOK)
{
    TIzpisvane Document(ikProtocol, IsNZOK);
    Document.DocumentNo = Document.GetNextDocumentNo();
    Document.CustomerID = CustomerID;
    Document.Loyalty = TLoyaltyIssue{.PointsAccumulated = Points};
    EditIssueLines(Document);
    Points = Document.Loyalty->PointsAccumulated;
    return Document.Loyalty->EventID >= 0;
}

void OpenPharmacyOrderIssueDocument(TPharmacyOrderInvCorInfo& Order)
{
    TIzpisvane Document(ikProtocol, Order.DelTypeID != 1);
    Document.DocumentNo = Document.GetNextDocumentNo();
    if (TIzpisvaneArticleEditDialogForm(Document, &Order).ShowModal() == mrOk && Order.SrcDocID > 0)
        OpenStoredIssue(Document, Order.SrcDocID);
}
