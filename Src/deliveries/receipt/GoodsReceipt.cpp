#include "Src/deliveries/receipt/GoodsReceipt.h"

#include "Src/core/database/BrokenOff.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/editor/DeliveryEditDlg.h"
#include "Src/deliveries/receipt/DeliveryFinishDlg.h"
#include "Src/deliveries/receipt/DeliveryParamsDlg.h"
#include "Src/documents/RecoveryCheck.h"
#include "Src/reports/NamedReports.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/DocumentNo.h"

#include <QScopeGuard>

namespace {

bool Holds(int Right)
{
    return UserHasRight(GetCurrentUserID(), Right);
}

// A receipt that was stored right before a power cut may lack its payment. Answers its number when the user
// goes back from there to its lines, else 0.
int FinishSaved(TDeliveryKind Kind, TKeptWork& Kept)
{
    const int SavedNo =
        NumberOfSaved(Kept, "Последната доставка е била записана преди прекъсването, с номер %d.\r\n"
                            "Не я въвеждайте отново.");
    TDelivery Saved(Kind);
    if (SavedNo > 0)
        Guarded([&] {
            Saved.LoadByDocumentNo(SavedNo);
            ExecuteFinishDialog(Saved);
        });
    return Saved.ReturnToEditor ? SavedNo : 0;
}

bool Resume(TDelivery& Delivery, TKeptWork& Kept)
{
    const TDeliveryKind Kind = Delivery.DeliveryKind();
    if (Kept.Resume("Внимание: Съществува съхранена информация за незавършена доставка!\r\n"
                    "Вероятно това е в резултат на срив в електрическата мрежа по време на въвеждане на "
                    "последната доставка.\r\n\r\n"
                    "Желаете ли да продължите въвеждането на доставката от момента преди срива?",
                    [&](const QString& FileName) { Delivery.ReadRecoverFile(FileName); })) {
        const bool HasSupplier = RecordExistsByKey("SUPPLIER", "ID", Delivery.SUPPLIER_ID()),
                   HasDay = Guarded([&] { Delivery.RefuseDayAfterFirstMove(Delivery.DEL_DATE().date()); });
        if (!(HasSupplier && HasDay) &&
            !TDeliveryParamsDlgForm(Delivery).Execute()) // another supplier or day can be chosen only there
            throw EAbort();
        return true;
    }
    Delivery.SetDEL_TYPE_ID(StoreID(Kind)); // half a file may have set another store
    Delivery.Clear();
    return false;
}

std::optional<TDocumentNo> SelectDeliveryNo(TDeliveryKind Kind)
{
    return SelectDocumentNo({
        .Caption = DeliveryCaption(Kind),
        .Key = "DeliverySelect",
        .Sql = R"(SELECT D.DOCUMENT_NO, D.DEL_DATE, S.NAME, D.INVOICE_NO, D.INVOICE_DATE, D.TOTAL_BUY_PRICE
                  FROM DELIVERY D
                  LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
                  WHERE D.DEL_TYPE_ID = :TYPE
                  ORDER BY D.DOCUMENT_NO DESC)",
        .Params = {{"TYPE", StoreID(Kind)}},
        .Columns = {{"DOCUMENT_NO", "Номер", 8},
                    {"DEL_DATE", "Дата", 11, "dd.mm.yyyy"},
                    {"NAME", "Доставчик", 34},
                    {"INVOICE_NO", "Фактура|Номер", 12},
                    {"INVOICE_DATE", "Фактура|Дата", 11, "dd.mm.yyyy"},
                    {"TOTAL_BUY_PRICE", "Сума", 11, "0.00"}},
        .KeyField = "DOCUMENT_NO",
    });
}

// Tells the user when the delivery is too old to be edited.
bool IsRecentEnough(const TDelivery& Delivery)
{
    const qint64 Age = qAbs(Delivery.DEL_DATE().date().daysTo(GetServerDate()));
    const bool CountDays = GeneralOptions->PayAttentionToTheDaysPastWhenNoRightToEditPrevDelivery();
    const int Limit = GeneralOptions->DenyDeliveryPrevDayEditMoreThanSpecifiedDays();
    if (Age == 0 || Holds(Delivery.IsNZOK() ? raEditOlderFundDeliveries : raEditOlderDeliveries) ||
        (CountDays && Age <= Limit))
        return true;
    ShowWarning("Нямате право да редактирате тази доставка!\r\n" +
                (CountDays ? Format("Направена е преди повече от %d дни!", {Limit})
                           : "Направена е на предишен ден."));
    return false;
}

void ShowWithoutEditing(TDelivery& Delivery, const QString& ReportName)
{
    if (Delivery.HasNotForSaleItems() && MayRelease(Delivery.DeliveryKind()))
        return TDeliveryFinishDlgForm(Delivery, EFinishMode::Release).Execute();
    PrintNamedDocument(ReportName, Delivery);
    TDeliveryFinishDlgForm(Delivery, EFinishMode::ReadOnly).Execute();
}

// Chooses and loads a delivery. True when its lines are to be edited.
bool Open(TDelivery& Delivery, int DocumentNo, bool SkipHeaderDialog)
{
    const auto Chosen =
        DocumentNo < 0 ? SelectDeliveryNo(Delivery.DeliveryKind()) : TDocumentNo{DocumentNo, false};
    if (!Chosen)
        return false;
    Delivery.NotForSaleByDefault = GeneralOptions->IsDeliveryItemNotForSaleByDefault();
    if (Chosen->IsNew) {
        if (!Holds(Delivery.IsNZOK() ? raNewFundDelivery : raNewDelivery))
            throw EError(
                "Нямате право за създаване на доставка!\nМоля, обърнете се към вашия управител, за да ви даде право, ако се налага!");
        Delivery.SetDOCUMENT_NO(Chosen->No);
    } else {
        Delivery.LoadByDocumentNo(Chosen->No);
        const bool MayEdit = Holds(raEditDeliveries);
        if (!MayEdit || !IsRecentEnough(Delivery)) {
            const QString Basic = "Складова разписка - основни данни";
            ShowWithoutEditing(Delivery, MayEdit ? "Складова разписка"
                                         : GeneralOptions->ShowBasicDataOfDeliveryOnPrint()
                                             ? Basic
                                             : DeliveryReportName());
            return false;
        }
    }
    return SkipHeaderDialog || TDeliveryParamsDlgForm(Delivery).Execute();
}

// Saves the delivery. One that can't be saved now is kept, to be resumed.
bool SaveOrKeep(TDelivery& Delivery, const QString& FileName)
{
    const auto Keep = [&] { return Guarded([&] { Delivery.WriteRecoverFile(FileName, Delivery.Items); }); };
    const bool IsKept = Keep();
    try {
        return SaveWithRecoverFile(Delivery, FileName);
    } catch (const EError& Failure) {
        if (dynamic_cast<const EWrongDay*>(&Failure)) {
            ShowError(Failure.Message());
            if (TDeliveryParamsDlgForm(Delivery).Execute())
                return SaveOrKeep(Delivery, FileName);
        }
        if (Delivery.GiveBackLinesThatWentOn())
            Keep();
        const bool IsBack = dynamic_cast<const EBrokenOff*>(&Failure);
        if (!IsKept || (IsLostConnection(Failure) && !IsBack)) // nobody knows whether it is stored
            throw;
        throw EError(Failure.Message() +
                     "\r\n\r\nДоставката не е записана. Отворете я отново, за да продължите въвеждането.");
    }
}

void EditAndSave(TDelivery& Delivery, TKeptWork& Kept)
{
    TDeliveryEditDlgForm Editor(Delivery);
    bool IsStored = !Delivery.IsNew();
    // Keeps the lines in the list, without the one in work.
    Kept.Begin(AppOptions->SaleAutoSaveIntervalInSeconds(),
               [&](const QString& FileName) { Delivery.WriteRecoverFile(FileName, Editor.Lines()); });
    Editor.OnLinesChanged = [&] { Kept.Changed(); };
    const auto NoLonger = qScopeGuard([&] { Kept.End(); });
    if (Editor.Execute()) {
        Kept.End();
        IsStored = SaveOrKeep(Delivery, Kept.FileName());
        if (const auto& Release = Editor.Release(); Release && IsStored)
            ChangeDatabase({}, [&] { Delivery.NoteRelease(Release->UserID, Release->Remark); });
    } else if (IsStored) { // changes of the header are given up as well
        DropRecoverFile(Kept);
        Delivery.LoadByDocumentNo(Delivery.DOCUMENT_NO());
        Delivery.KeepChecksAndPacks(Editor.Lines());
    }
    if (IsStored)
        ExecuteFinishDialog(Delivery, Editor.Release());
    DropRecoverFile(Kept); // only now: before, a power cut had to lead back to the finish dialog
    if (AppOptions->UseRecoveryCheck())
        SaveDocumentCountsSnapshot();
}

} // namespace

void ReceiveGoods(TDeliveryKind Kind, int DocumentNo, bool SkipHeaderDialog)
{
    TKeptWork Kept(DeliveryRecoverFile(Kind));
    if (const int SavedNo = FinishSaved(Kind, Kept)) {
        DocumentNo = SavedNo;
        SkipHeaderDialog = true;
    }
    for (bool Again = true; Again; SkipHeaderDialog = true) {
        TDelivery Delivery(Kind);
        if (Resume(Delivery, Kept) || Open(Delivery, DocumentNo, SkipHeaderDialog))
            EditAndSave(Delivery, Kept);
        Again = Delivery.ReturnToEditor;
        DocumentNo = Delivery.DOCUMENT_NO();
    }
}

void ExecuteFinishDialog(TDelivery& Delivery, const std::optional<TRelease>& Release)
{
    TDeliveryFinishDlgForm(Delivery, EFinishMode::AfterSave, Release).Execute();
}

QString DeliveryCaption(TDeliveryKind Kind)
{
    return QStringList{"", "Складова разписка", "Складова разписка НЗОК",
                       "Складова разписка - Консигнация"}[StoreID(Kind)];
}

QString DeliveryReportName()
{
    return AppOptions->AdvancedOptions()->ShowTotalArticleQuantityLeftInDeliveryPreview()
               ? "Складова разписка - количества"
               : "Складова разписка";
}
