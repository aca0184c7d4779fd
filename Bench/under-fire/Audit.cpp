#include "Bench/under-fire/Audit.h"

#include "Bench/under-fire/Goods.h"
#include "Bench/under-fire/Register.h"
#include "Platform/db/Database.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Tests/Support/Books.h"

namespace {

struct TStoredSale {
    Currency Total;
    bool IsPrinted = false;
    int ReceiptNo = 0; // and the unique number: only under Ordinance N-18
    QString UNP, Name;
    QMap<QString, int> Units = {}; // by barcode
};

// A receipt is printed after its sale is stored and before it is marked. So the journals are read before the
// database for the one question, and after it for the other.
class TAudit {
public:
    TAudit(TDatabase& Database, const QStringList& TillFolders, const TTestimony& Testimony)
        : FReading(Database, TTransaction::EWait::Snapshot), FTestimony(Testimony)
    {
        const auto EarlierReceipts = ReadJournals(TillFolders);
        ReadSales();
        FReceipts = ReadJournals(TillFolders);

        for (const int Customer : Testimony.ConfirmedSales)
            Demand(FSales.contains(Customer) || FVoided.contains(Customer), "a confirmed sale is lost",
                   Customer);
        for (const TJournalEntry& Receipt : EarlierReceipts)
            Demand(FSales.contains(Receipt.Customer), "a receipt lacks its sale", Receipt.Customer);
        for (const TJournalEntry& Receipt : FReceipts)
            Demand(FReceipts.count(Receipt.Customer) == 1, "a sale has two receipts", Receipt.Customer);
        for (auto Sale = FSales.cbegin(); Sale != FSales.cend(); ++Sale) {
            CheckRows(Sale.key(), *Sale);
            CheckReceipt(Sale.key(), *Sale);
        }
        CheckStrays();
        CheckDeliveries();
        for (const QString& Fault : FaultsInBooks(Database))
            Faults += "the books don't balance: " + Fault;
    }

    QStringList Faults;

private:
    void Demand(bool Holds, const char* Fault, const QVariant& Which)
    {
        if (!Holds)
            Faults += QString("%1: %2").arg(Fault, Which.toString());
    }

    static QMultiHash<int, TJournalEntry> ReadJournals(const QStringList& TillFolders)
    {
        QMultiHash<int, TJournalEntry> Receipts;
        for (const QString& Folder : TillFolders)
            for (const TJournalEntry& Receipt : ReadJournal(Folder))
                Receipts.insert(Receipt.Customer, Receipt);
        return Receipts;
    }

    // A sale without tokens is that of customer 0, whose basket it can't match.
    void ReadSales()
    {
        QHash<int, QMap<QString, int>> Lines;
        ForEachRow(FReading,
                   R"(SELECT I.SALE_ID, A.BARCODE1, I.GIVEN_QUANTITY
                      FROM ARTICLE A
                      LEFT JOIN SALE_ITEM I ON I.ARTICLE_ID = A.ID
                      WHERE A.BARCODE1 BETWEEN :FIRST_CODE AND :LAST_CODE AND I.ID + 0 > 0)",
                   {{"FIRST_CODE", BarcodeOf(Token)}, {"LAST_CODE", BarcodeOf(GoodsCount - 1)}},
                   [&](const TStatement& Row) {
                       Lines[Row.Value(0).toInt()][Row.Value(1).toString()] += Row.Value(2).toInt();
                   });
        if (!Lines.isEmpty())
            ForEachRow(
                FReading,
                R"(SELECT S.ID, (SELECT TOTAL FROM SP_SALE_TOTAL(S.ID)), S.IS_TICKET_PRINTED, N.FD_DOCUMENT_NO,
                                 N.UNP, (SELECT NAME FROM CUSTOMER WHERE ID = S.CUSTOMER_ID AND ID > 1)
                          FROM SALE S
                          LEFT JOIN N18_SALE N ON N.ID = S.ID
                          WHERE S.ID >= :FIRST_ID)",
                {{"FIRST_ID", *std::min_element(Lines.keyBegin(), Lines.keyEnd())}},
                [&](const TStatement& Row) {
                    if (const auto Units = Lines.value(Row.Value(0).toInt()); !Units.isEmpty())
                        FSales.insert(Units[BarcodeOf(Token)],
                                      {Row.Value(1).value<Currency>(), Row.Value(2) == "T",
                                       Row.Value(3).toInt(), Row.Value(4).toString(), Row.Value(5).toString(),
                                       Units});
                });
        ForEachRow(FReading,
                   R"(SELECT V.QUANTITY
                      FROM N18_VOID_SALE_ITEM V
                      JOIN ARTICLE A ON A.ID = V.ARTICLE_ID
                      WHERE A.BARCODE1 = :CODE)",
                   {{"CODE", BarcodeOf(Token)}},
                   [&](const TStatement& Row) { FVoided += Row.Value(0).toInt(); });
    }

    void CheckRows(int Customer, const TStoredSale& Sale)
    {
        QMap<QString, int> Wanted;
        const TBasket Basket = BasketOf(Customer);
        for (const auto& [Goods, Packs] : Basket.asKeyValueRange())
            Wanted[BarcodeOf(Goods)] = Packs * UnitsInPack(Goods);
        Demand(FSales.count(Customer) == 1, "a sale is stored twice", Customer);
        Demand(Sale.Units == Wanted && Sale.Name == NameOf(Customer), "a sale is stored by half", Customer);
    }

    void CheckReceipt(int Customer, const TStoredSale& Sale)
    {
        Demand(Sale.IsPrinted || !FTestimony.FinishedCustomers.contains(Customer),
               "a finished sale is not marked as printed", Customer);
        if (!Sale.IsPrinted)
            return;
        const auto Receipt = FReceipts.constFind(Customer);
        if (Receipt == FReceipts.cend())
            return Demand(false, "a sale is marked as printed and has no receipt", Customer);
        Demand(Receipt->Total == Sale.Total, "a receipt has another total than its sale", Customer);
        if (!Sale.UNP.isEmpty())
            Demand(Receipt->UNP == Sale.UNP && Receipt->DocumentNo == Sale.ReceiptNo,
                   "a sale has other numbers than its receipt", Customer);
    }

    void DemandNone(const char* Fault, const QString& Sql, const TParams& Params = {})
    {
        ForEachRow(FReading, Sql, Params, [&](const TStatement& Row) { Demand(false, Fault, Row.Value(0)); });
    }

    void CheckStrays()
    {
        DemandNone("a new customer is stored twice or without his sale",
                   R"(SELECT C.NAME
                      FROM CUSTOMER C
                      WHERE C.NAME LIKE 'Купувач % Огнянов' AND NOT EXISTS (SELECT 1 FROM SALE WHERE CUSTOMER_ID = C.ID))");
        DemandNone("two sales share a unique number",
                   "SELECT UNP FROM N18_SALE GROUP BY UNP HAVING COUNT(*) > 1");
    }

    void CheckDeliveries()
    {
        QSet<int> Stored;
        ForEachRow(FReading,
                   R"(SELECT D.INVOICE_NO, (SELECT COUNT(*) FROM DELIVERY_ITEM WHERE DELIVERY_ID = D.ID)
                      FROM DELIVERY D
                      WHERE D.INVOICE_NO STARTING WITH :PREFIX)",
                   {{"PREFIX", InvoicePrefix}}, [&](const TStatement& Row) {
                       const int Number = Row.Value(0).toString().mid(InvoicePrefix.size()).toInt();
                       Demand(!Stored.contains(Number), "a delivery is stored twice", Number);
                       Demand(Row.Value(1) == GoodsCount - 1, "a delivery is stored by half", Number);
                       Stored += Number;
                   });
        for (const int Number : FTestimony.ConfirmedDeliveries)
            Demand(Stored.contains(Number), "a confirmed delivery is lost", Number);
    }

    TTransaction FReading;
    const TTestimony& FTestimony;
    QMultiHash<int, TStoredSale> FSales; // all three by customer
    QMultiHash<int, TJournalEntry> FReceipts;
    QSet<int> FVoided;
};

} // namespace

QStringList Audit(TDatabase& Database, const QStringList& TillFolders, const TTestimony& Testimony)
{
    return TAudit(Database, TillFolders, Testimony).Faults;
}

QString StateOfSale(TDatabase& Database, const QString& TillFolder, int Customer)
{
    TTransaction Reading(Database, TTransaction::EWait::Snapshot);
    const QVariantList Sale =
        FirstRow(Reading,
                 R"(SELECT S.IS_TICKET_PRINTED, IIF(P.IS_OWED = 'T', NULL, P.DOCUMENT_ID)
                                          FROM ARTICLE A
                                          JOIN SALE_ITEM I ON I.ARTICLE_ID = A.ID
                                          JOIN SALE S ON S.ID = I.SALE_ID
                                          LEFT JOIN PENDING_RECEIPT P ON P.DOCUMENT_ID = S.ID
                                          WHERE A.BARCODE1 = :CODE AND I.GIVEN_QUANTITY = :CUSTOMER)",
                 {{"CODE", BarcodeOf(Token)}, {"CUSTOMER", Customer}});
    if (Sale.value(0).isNull())
        return "before the commit";
    if (Sale[0] == "T")
        return {};
    if (Sale[1].isNull())
        return "after the commit, before the receipt";
    return std::ranges::count(ReadJournal(TillFolder), Customer, &TJournalEntry::Customer)
               ? "after the receipt, before its number"
               : "in the receipt";
}
