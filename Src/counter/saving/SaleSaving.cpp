#include "Src/counter/saving/SaleSaving.h"

#include "Platform/forms/Guard.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/Denials.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/SalesTotalInfo.h"
#include "Src/core/users/Session.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/counter/saving/SaleRows.h"
#include "Src/counter/saving/TakenBack.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/documents/FundReports.h"
#include "Src/documents/RecoveryCheck.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/fiscal/receipts/PendingReceipt.h"
#include "Src/fiscal/receipts/TaxGroups.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/partners/cards/ProgrammeDetails.h"

namespace {

const std::vector<TLock> SaleLocks{lkSales, lkStock, lkArticles, lkMoves};

// What the customer has been told, and has perhaps paid already.
struct TAgreed {
    explicit TAgreed(const TSaleDocument& Sale) : Total(Sale.GetTotalPrice())
    {
        for (const TSaleLine* Line : Sale.Lines())
            Quantities[Line->Article.ID()] += Line->DistributedQuantity();
    }
    bool operator==(const TAgreed&) const = default;

    Currency Total;
    QMap<int, int> Quantities; // by article
};

// What an attempt to save gives to the objects of a sale, as it was before.
class TIdentifiers {
public:
    explicit TIdentifiers(TSaleDocument& Sale)
        : FSale(Sale),
          FID(Sale.ID()),
          FDocumentNo(Sale.DocumentNo()),
          FDoctorID(Sale.Doctor.ID()),
          FSaleModified(Sale.IsModified()),
          FDoctorModified(Sale.Doctor.IsModified())
    {
        for (TSaleLine* Line : Sale.Lines()) {
            FPacks.append({Line, Line->EMVSInfo});
            for (TLotPart* Part : Line->Parts())
                FParts.append({Part, Part->ID});
        }
    }

    void Restore() const
    {
        FSale.SetID(FID);
        FSale.SetDocumentNo(FDocumentNo);
        FSale.SetModified(FSaleModified);
        FSale.Doctor.SetID(FDoctorID);
        FSale.Doctor.SetModified(FDoctorModified);
        for (const auto& [Part, ID] : FParts)
            Part->ID = ID;
        for (const auto& [Line, Packs] : FPacks)
            Line->EMVSInfo = Packs;
    }

private:
    TSaleDocument& FSale;
    const int FID, FDocumentNo, FDoctorID;
    const bool FSaleModified, FDoctorModified;
    QList<std::pair<TLotPart*, int>> FParts;
    QList<std::pair<TSaleLine*, TEMVSSaleItemInfo>> FPacks;
};

void RefusePartialPacks(const TSaleDocument& Sale)
{
    for (const TCardProgramme Programme : CardProgrammes) {
        const TSaleLine* Line =
            HasContract(Programme) ? Sale.FindCardItemWithPartialPacks(Programme) : nullptr;
        if (!Line)
            continue;
        ShowErrorFmt("Позицията %s е изписана с непълни количества опаковки. \n"
                     "Отстъпките към клиентска карта от \"%s\" важат само при %s на цели опаковки!\n"
                     "За да я изпишете с текущите количества, не използвайте клиентска карта.",
                     {Line->Article.CYR_NAME(), DetailsOf(Programme).Name,
                      Sale.Traits().SaleType == stFundSale ? "изписване" : "продажба"});
        throw EAbort();
    }
}

void RefuseLinesWithoutLots(const TSaleDocument& Sale)
{
    Check(!Sale.Lines().isEmpty(), "A sale without lines is not saved");
    for (const TSaleLine* Line : Sale.Lines())
        if (Line->Parts().isEmpty())
            throw EError(Format("Количеството на %s не е разпределено по партиди. Въведете го отново.",
                                {Line->Article.CYR_NAME()}));
}

// Refuses before the sale is stored: once that is done, its receipt has to be printed.
void RefuseRatesWithoutGroup(const TSaleDocument& Sale)
{
    const TTaxGroupsInfo Groups;
    for (const TSaleLine* Line : Sale.Lines())
        try {
            Groups.GetTaxGroupOfVAT(Line->Parts().first()->Row().VAT);
        } catch (const EError& Refusal) {
            throw EError(Line->Article.CYR_NAME() + "\n" + Refusal.Message());
        }
}

// Called before a sale is taken back: another till may have printed the receipt since this one looked.
void RefuseWithReceipt(int SaleID)
{
    switch (SettleReceipt(SaleID)) {
    case EReceipt::Printed:
        throw EError("Фискалният бон на продажбата е отпечатан. Вместо да я анулирате, я сторнирайте.");
    case EReceipt::Unknown:
        throw EError("Не е известно дали фискалният бон на продажбата е отпечатан. "
                     "Проверете фискалното устройство и опитайте отново.");
    case EReceipt::NotPrinted:
        break;
    }
}

// Refuses to take back a sale that has them: without the sale nobody would find them again.
void RefuseWithPaymentsOrPapers(int SaleID)
{
    if (IsReportedToFund(SaleID))
        throw EError("Рецептата е отчетена към НЗОК и не може да бъде изтрита.\r\n"
                     "Сторнирайте я: така сумата ѝ се връща и на фонда.");
    if (SaleHasPayments(SaleID))
        throw EError("Опитвате се да изтриете продажба на отложено плащане, към която имате\n"
                     "вече въведени плащания от клиента.\n"
                     "Изтрийте първо въведените плащания от точка Плащания от клиенти.");
    if (const QVariant Invoice =
            GetQueryValue("SELECT INVOICE_NO FROM SALE WHERE ID = :ID AND INVOICE_NO > 0", {{"ID", SaleID}});
        !Invoice.isNull())
        throw EError(Format("Към продажбата има издадена фактура с номер %10.10u.\n", {Invoice}) +
                     (N18Mode ? "Вместо да я анулирате, я сторнирайте: така се издава и кредитно известие."
                              : "Изтрийте първо фактурата."));
    if (const int Number = GetFirstCorrectionNo(SaleID); Number > 0)
        throw EError(
            Format("Към тази продажба съществува вече издадена корекционна разписка с Но. %u!\r\nНе се "
                   "допуска изтриването на продажби с издадена корекционна разписка.\r\nИзтрийте "
                   "корекционната разписка първо.",
                   {Number}));
}

void StorePeople(TSaleDocument& Sale)
{
    const TSaleTraits Traits = Sale.Traits();
    if (TCustomer& Customer = Sale.Customer; Customer.IsModified()) {
        const bool IsWalkIn = Customer.ID() == DefaultCustomerID;
        if (IsWalkIn && Traits.AddsWalkInCustomer && !Customer.CompanyName().isEmpty() &&
            Customer.Name() == GetCustomerName(DefaultCustomerID)) { // that finds nobody again
            Customer.SetName(Customer.CompanyName());
            if (Customer.Address().isEmpty())
                Customer.SetAddress(Customer.CompanyAddress());
        }
        if (Customer.ID() == -1 || (IsWalkIn && Traits.AddsWalkInCustomer))
            Customer.Insert();
        else if (!IsWalkIn)
            Customer.Update();
    } else if (Customer.ID() > DefaultCustomerID && !RecordExistsByKey("CUSTOMER", "ID", Customer.ID())) {
        throw ECustomerDeleted();
    }
    Check(Sale.Customer.ID() != -1, "Why is the customer not loaded ?!?");
    if (Sale.Doctor.IsModified() && (Sale.Doctor.ID() > 0 || Traits.SaleType == stFundSale))
        Sale.Doctor.Save();
    else if (Sale.Doctor.ID() > 0 && !RecordExistsByKey("DOCTOR", "ID", Sale.Doctor.ID()))
        throw EError("Лекарят " + Sale.Doctor.Name() +
                     " междувременно е изтрит от друго работно място. Въведете го отново.");
}

// Finds the new people who were stored with the sale.
void RecognisePeople(TSaleDocument& Sale)
{
    if (TCustomer& Customer = Sale.Customer; Customer.IsModified() && Customer.ID() <= DefaultCustomerID)
        if (const QVariant ID = GetQueryValue(R"(SELECT C.ID
                                                 FROM SALE S
                                                 JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
                                                 WHERE S.ID = :ID AND C.NAME = :NAME)",
                                              {{"ID", Sale.ID()}, {"NAME", Customer.Name()}});
            !ID.isNull())
            Customer.SetID(ID.toInt());
    if (TDoctor& Doctor = Sale.Doctor; Doctor.IsModified() && Doctor.ID() <= 0)
        if (const QVariant ID = GetQueryValue(R"(SELECT D.ID
                                                 FROM PRESCRIPTION P
                                                 JOIN DOCTOR D ON D.ID = P.DOCTOR_ID
                                                 WHERE P.ID = :ID AND D.UIN = :UIN)",
                                              {{"ID", Sale.ID()}, {"UIN", Doctor.UIN()}});
            !ID.isNull())
            Doctor.SetID(ID.toInt());
}

// True when the sale has no row yet. A sale that counts
// as new may have one: the answer to its commit was lost.
bool TakeID(TSaleDocument& Sale)
{
    if (!Sale.IsNew())
        return false;
    const int StoredID = FindSaleByEntryKey(Sale.EntryKey);
    if (StoredID < 0) {
        Sale.SetID(Sale.ReservedID() < 0 ? NextID("SALE_ID") : Sale.ReservedID());
        return true;
    }
    Sale.SetID(StoredID);
    Sale.SetDocumentNo(
        GetQueryValue("SELECT DOCUMENT_NO FROM SALE WHERE ID = :ID", {{"ID", StoredID}}).toInt());
    RecognisePeople(Sale);
    return false;
}

// Lists and reports work out the sum again from the stored rows (SP_SALE_TOTAL, SP_PRESCRIPTION_TOTAL). Tests
// refuse a change that only one side knows.
void CheckReportsAgree(const TSaleDocument& Sale)
{
    static const bool IsTest = qEnvironmentVariableIsSet("TAVORIN_TEST");
    Check(!IsTest ||
              GetQueryValue("SELECT TOTAL - REIMBURSED FROM SP_PURCHASE_VALUE(:ID)", {{"ID", Sale.ID()}})
                      .value<Currency>() == Sale.GetTotalPrice(),
          "SP_PURCHASE_VALUE gives another sum than the sale");
}

void TryToSave(TSaleDocument& Sale, const std::function<void()>& AlsoStore)
{
    // Locks that parts of the work ask for later are taken here, or they would come out of their order.
    std::vector<TLock> Locks = SaleLocks;
    if (Sale.Traits().SaleType == stFundSale)
        Locks.push_back(lkPatientBooklets);
    if (Sale.HasEMVSItems())
        Locks.insert(Locks.end(), {lkBarcodes, lkLineVerification, lkSaleVerification});
    const TIdentifiers Before(Sale);
    try {
        ChangeDatabase(Locks, [&] {
            const bool IsNew = TakeID(Sale);
            if (!IsNew)
                Sale.RefuseRivals();
            StorePeople(Sale);
            StoreSaleHeader(Sale, IsNew);
            StoreSaleItems(Sale, IsNew);
            if (AlsoStore)
                AlsoStore();
            Sale.KnowStoredRows();
            CheckReportsAgree(Sale);
        });
    } catch (...) {
        Before.Restore();
        throw;
    }
}

QList<int> NewlySoldArticles(const TSaleDocument& Sale)
{
    QList<int> Articles;
    for (const TSaleLine* Line : Sale.Lines())
        if (std::ranges::count(Line->Parts(), -1, &TLotPart::ID) > 0)
            Articles.append(Line->Article.ID());
    return Articles;
}

void LogSoldOut(const TSaleDocument& Sale, const QList<int>& Articles)
{
    const TDeliveryKind Store = Sale.Traits().Store();
    for (const int ArticleID : Articles)
        if (GetArticleQuantityLeft(ArticleID, Store) <= 0)
            LogDenial(ArticleID, Store, Sale.SaleDate());
}

void RenewRunningTotal(const TSaleDocument& Sale, bool WasNew)
{
    if (!SalesTotalInfo)
        return;
    const bool IsWalkIn = Sale.Customer.ID() == DefaultCustomerID;
    if (!WasNew || (IsWalkIn && AppOptions->AdvancedOptions()->ClearTotalSaleValueOnClientChange()))
        SalesTotalInfo->Clear();
    else
        SalesTotalInfo->AddSaleAmount(Sale.Customer.ID(), Sale.Traits().SaleType == stFundSale,
                                      Sale.Traits().IsDrugSale, Sale.GetTotalPrice(), Sale.ID());
}

} // namespace

void SaveSaleDocument(TSaleDocument& Sale, const std::function<void()>& AlsoStore)
{
    const bool WasNew = Sale.IsNew();
    const int CustomerID = Sale.Customer.ID();
    const bool CustomerChanged = Sale.Customer.IsModified();
    QList<int> Articles;
    for (;;) {
        RefuseLinesWithoutLots(Sale);
        RefuseRatesWithoutGroup(Sale);
        RefusePartialPacks(Sale);
        Articles = NewlySoldArticles(Sale);
        try {
            TryToSave(Sale, AlsoStore);
            break;
        } catch (const ELotRanShort& Short) {
            ShowError(Short.Message());
            const TAgreed Before(Sale);
            const bool IsCovered = Sale.Redistribute(Short.Line);
            if (Sale.Lines().isEmpty())
                throw EAbort();
            if (const TAgreed After(Sale); After != Before) {
                ShowWarning(Format(After.Total == Before.Total
                                       ? "Количествата в продажбата се промениха. Сумата остава %.2f лв.\r\n"
                                         "Проверете ги и потвърдете отново."
                                       : "Сумата за плащане се промени: вместо %.2f лв. вече е %.2f лв.\r\n"
                                         "Кажете я на клиента и потвърдете отново.",
                                   {Before.Total, After.Total}));
                throw EAbort();
            }
            if (!IsCovered)
                throw EAbort();
        }
    }
    Sale.SetModified(false);
    for (TSaleLine* Line : Sale.Lines())
        Line->SetModified(false);
    RenewRunningTotal(Sale, WasNew);

    // The sale is stored: a failure from here on is told, but stops no receipt.
    if (CustomerChanged)
        Guarded([&] {
            LogGDPREvent(GetCurrentUserID(), Sale.Customer.ID(),
                         Sale.Customer.ID() == CustomerID ? gaChanged : gaCreated);
        });
    if (AppOptions->AdvancedOptions()->AutoAddToDenialsOnSaleSave())
        Guarded([&] { LogSoldOut(Sale, Articles); });
    if (AppOptions->UseRecoveryCheck())
        SaveDocumentCountsSnapshot();
}

void CancelSaleDocument(TSaleDocument& Sale)
{
    const int SaleID = Sale.IsNew() ? FindSaleByEntryKey(Sale.EntryKey) : Sale.ID();
    const bool IsStored = SaleID >= 0 && SaleExists(SaleID);
    if (IsStored)
        RefuseWithReceipt(SaleID);

    QList<TVoidLine> Voided;
    for (const TSaleLine* Line : Sale.Lines())
        Voided += Line->VoidLines();
    std::vector<TLock> Locks = IsStored ? SaleLocks : std::vector<TLock>();
    Locks.push_back(lkVoidedSales);
    ChangeDatabase(Locks, [&] {
        if (IsStored && !SaleHasItems(SaleID))
            return; // another workstation was quicker
        if (IsStored) {
            RefuseWithPaymentsOrPapers(SaleID);
            TellTakenBack({SaleID});
            ExecSQL("EXECUTE PROCEDURE SP_CANCEL_SALE(:ID)", {{"ID", SaleID}});
            ForgetOwedReceipt(SaleID);
        }
        LogN18Void(Sale.N18Document, Sale.UserID(), Voided);
    });
}

void TakeOffRunningTotal(const TTakenBack& What)
{
    if (!SalesTotalInfo)
        return;
    std::optional<Currency> Returned;
    if (What.CreditNoteID >= 0)
        Returned = -GetQueryValue("SELECT TOTAL FROM SALE_COR WHERE ID = :ID", {{"ID", What.CreditNoteID}})
                        .value<Currency>();
    AfterCommit([=] {
        if (SalesTotalInfo)
            SalesTotalInfo->TakeOff(What.SaleID, Returned);
    });
}

void LogN18VoidSaleItem(TSaleDocument& Sale, const TSaleLine& Line)
{
    LogN18Void(Sale.N18Document, Sale.UserID(), Line.VoidLines());
}

void DeleteSaleDocument(int SaleID)
{
    RefuseWithReceipt(SaleID);
    ChangeDatabase(SaleLocks, [SaleID] {
        RefuseWithPaymentsOrPapers(SaleID);
        TellTakenBack({SaleID});
        ForgetOwedReceipt(SaleID);
        ExecSQL("EXECUTE PROCEDURE SP_DELETE_SALE(:ID, :USER_ID)",
                {{"ID", SaleID}, {"USER_ID", GetCurrentUserID()}});
    });
}

bool SaleExists(int SaleID)
{
    return RecordExistsByKey("SALE", "ID", SaleID);
}

int FindSaleByEntryKey(qint64 Key)
{
    const QVariant ID = GetQueryValue("SELECT ID FROM SALE WHERE ENTRY_KEY = :KEY", {{"KEY", Key}});
    return ID.isNull() ? -1 : ID.toInt();
}

bool SaleHasItems(int SaleID)
{
    return RecordExistsByKey("SALE_ITEM", "SALE_ID", SaleID);
}
