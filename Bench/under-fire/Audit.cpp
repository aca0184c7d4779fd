#include "Bench/under-fire/Audit.h"

#include "Bench/under-fire/Goods.h"
#include "Bench/under-fire/Peers.h"
#include "Bench/under-fire/Register.h"
#include "Platform/db/Database.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Tests/Support/Books.h"

namespace {

struct TStoredSale {
    int ID;
    Currency Total;
    bool IsPrinted = false;
    int ReceiptNo = 0; // with the unique number, only under Ordinance N-18
    QString UNP, Name;
    QMap<QString, int> Units = {}; // by barcode, or by the fund's code
};

// A receipt is printed after its sale is stored, and before the sale is marked. So to find a receipt without
// a sale, the journals are read before the database; to find a mark without a receipt, after it. The same
// holds for the services' books.
class TAudit {
public:
    TAudit(TDatabase& Database, const QStringList& TillFolders, const TTestimony& Testimony, TPeers& Peers)
        : FEarlierBooks(Peers),
          FEarlierReceipts(ReadJournals(TillFolders)),
          FReading(Database, TTransaction::EWait::Snapshot),
          FTestimony(Testimony)
    {
        ReadSales();
        ReadPrescriptions();
        FReceipts = ReadJournals(TillFolders);

        for (const int Customer : Testimony.ConfirmedSales)
            Demand(FSales.contains(Customer) || FVoided.contains(Customer), "a confirmed sale is lost",
                   Customer);
        for (const int Customer : Testimony.FinishedCustomers)
            Demand(FSales.contains(Customer) || FVoided.contains(Customer), "a customer was left standing",
                   Customer);
        QSet<QString> Sold;
        for (const auto& [Customer, Sale] : FSales.asKeyValueRange())
            Sold += KeyOfSale(Sale.UNP, Customer);
        for (const QString& Receipt : FEarlierReceipts.keys())
            Demand(Sold.contains(Receipt), "a receipt lacks its sale", Receipt);
        for (const QString& Receipt : FReceipts.keys())
            Demand(FReceipts.count(Receipt) == 1, "a sale has two receipts", Receipt);
        for (auto Sale = FSales.cbegin(); Sale != FSales.cend(); ++Sale) {
            CheckRows(Sale.key(), *Sale);
            CheckReceipt(Sale.key(), *Sale);
        }
        const TBooksOfPeers Books(Peers);
        CheckPacks(Books);
        CheckPoints(Books);
        CheckOrders(Books);
        CheckFundLists();
        CheckStrays();
        CheckDeliveries();
        for (const QString& Fault : FaultsInBooks(Database))
            Faults += "the books don't balance: " + Fault;
    }

    QStringList Faults;

private:
    using TReceipts = QMultiHash<QString, TJournalEntry>; // by the key of their sale (KeyOfSale)

    struct TBooksOfPeers {
        explicit TBooksOfPeers(TPeers& Peers)
            : RefusedPacks(Peers.Gateway.Verification.Refused()), Orders(Peers.Supplier.Orders())
        {
            Peers.Chain.Look([this](TSimulatedChain& Chain) {
                SalesWithPoints = Chain.SalesWithPoints();
                for (const auto& [Card, Points] : Chain.Cards.asKeyValueRange())
                    SpentPoints[Card] = Points.Spent;
            });
        }

        QStringList RefusedPacks;
        QMap<QString, TOrderingService::TOrder> Orders;
        QList<int> SalesWithPoints;
        QMap<QString, double> SpentPoints; // by card
    };

    void Demand(bool Holds, const char* Fault, const QVariant& Which)
    {
        if (!Holds)
            Faults += QString("%1: %2").arg(Fault, Which.toString());
    }

    static TReceipts ReadJournals(const QStringList& TillFolders)
    {
        TReceipts Receipts;
        for (const QString& Folder : TillFolders)
            for (const TJournalEntry& Receipt : ReadJournal(Folder))
                Receipts.insert(KeyOfSale(Receipt.UNP, Receipt.Customer), Receipt);
        return Receipts;
    }

    // Reads the sales. A sale without tokens counts for customer 0, and matches no basket.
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
                                      {Row.Value(0).toInt(), Row.Value(1).value<Currency>(),
                                       Row.Value(2) == "T", Row.Value(3).toInt(), Row.Value(4).toString(),
                                       Row.Value(5).toString(), Units});
                });
        ForEachRow(FReading,
                   R"(SELECT V.QUANTITY
                      FROM N18_VOID_SALE_ITEM V
                      JOIN ARTICLE A ON A.ID = V.ARTICLE_ID
                      WHERE A.BARCODE1 = :CODE)",
                   {{"CODE", BarcodeOf(Token)}},
                   [&](const TStatement& Row) { FVoided += Row.Value(0).toInt(); });
    }

    // Reads the prescriptions. A cancelled one has no lines.
    void ReadPrescriptions()
    {
        ForEachRow(
            FReading,
            R"(SELECT S.ID, T.PATIENT_TOTAL + T.REIMBURSATION_TOTAL, S.IS_TICKET_PRINTED, N.FD_DOCUMENT_NO,
                      N.UNP, C.NAME, P.AMB_SHEET_NO,
                      (SELECT SUM(I.GIVEN_QUANTITY)
                       FROM SALE_ITEM I
                       JOIN ARTICLE_NZOK A ON A.ID = I.ARTICLE_ID AND A.NZOK_CODE = :CODE
                       WHERE I.SALE_ID = S.ID)
               FROM PRESCRIPTION P
               JOIN SALE S ON S.ID = P.ID
               JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
               LEFT JOIN N18_SALE N ON N.ID = S.ID
               LEFT JOIN SP_PRESCRIPTION_TOTAL(S.ID) T ON TRUE
               WHERE CHAR_LENGTH(P.AMB_SHEET_NO) = 7 AND P.AMB_SHEET_NO > :FIRST_NO)",
            {{"CODE", MedicineCode}, {"FIRST_NO", QString::number(FirstSheetNo)}},
            [&](const TStatement& Row) {
                const int Customer = Row.Value(6).toInt() - FirstSheetNo;
                if (Row.Value(7).isNull())
                    FVoided += Customer;
                else
                    FSales.insert(Customer, {Row.Value(0).toInt(),
                                             Row.Value(1).value<Currency>(),
                                             Row.Value(2) == "T",
                                             Row.Value(3).toInt(),
                                             Row.Value(4).toString(),
                                             Row.Value(5).toString(),
                                             {{MedicineCode, Row.Value(7).toInt()}}});
            });
    }

    void CheckRows(int Customer, const TStoredSale& Sale)
    {
        const EVisit Visit = VisitOf(Customer, !Sale.UNP.isEmpty());
        QMap<QString, int> Wanted;
        const TBasket Basket = BasketOf(Customer);
        for (const auto& [Goods, Packs] : Basket.asKeyValueRange())
            Wanted[BarcodeOf(Goods)] = Packs * UnitsInPack(Goods);
        if (Visit == EVisit::Prescription)
            Wanted = {{MedicineCode, MedicineUnits}};
        Demand(FSales.count(Customer) == 1, "a sale is stored twice", Customer);
        Demand(Sale.Units == Wanted && Sale.Name == NameOf(Customer, Visit), "a sale is stored by half",
               Customer);
    }

    void CheckReceipt(int Customer, const TStoredSale& Sale)
    {
        Demand(Sale.IsPrinted || !FTestimony.FinishedCustomers.contains(Customer),
               "a finished sale is not marked as printed", Customer);
        if (!Sale.IsPrinted)
            return;
        const auto Receipt = FReceipts.constFind(KeyOfSale(Sale.UNP, Customer));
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

    // The verification system refuses a pack that is supplied twice, and raises an alarm.
    void CheckPacks(const TBooksOfPeers& Books)
    {
        for (const QString& Serial : Books.RefusedPacks)
            Demand(false, "a pack was given out twice", Serial);
        QMap<int, QString> Packs; // the state of each sale's packs: supplied, put off or not yet
        ForEachRow(FReading,
                   R"(SELECT I.SALE_ID, P.SERIAL_NUMBER, O.OPERATION_RESULT,
                             (SELECT COUNT(*)
                              FROM EMVS_OFFLINE_BULK_OPERATION D
                              WHERE D.EMVS_BULK_OPERATION_ID = O.EMVS_BULK_OPERATION_ID)
                      FROM EMVS_SALE_ITEM_INFO S
                      JOIN SALE_ITEM I ON I.ID = S.SALE_ITEM_ID
                      JOIN EMVS_PACK_OPERATION O ON O.ID = S.EMVS_PACK_OPERATION_ID
                      JOIN EMVS_PACK P ON P.ID = O.EMVS_PACK_ID)",
                   {}, [&](const TStatement& Row) {
                       const bool IsSettled = Row.Value(2) == "T" || Row.Value(3).toInt() > 0;
                       Packs[Row.Value(0).toInt()] += Row.Value(1).toString() + (IsSettled ? "" : "?");
                   });
        for (const auto& [Customer, Sale] : FSales.asKeyValueRange()) {
            if (!Sale.Units.contains(BarcodeOf(Verified)))
                continue;
            const QString Pack = Packs.value(Sale.ID);
            Demand(Pack.startsWith(SerialOf(Customer)), "a sale lacks its pack", Customer);
            Demand(!Pack.endsWith('?') || !FTestimony.FinishedCustomers.contains(Customer),
                   "a sold pack is neither given out nor put off", Customer);
        }
    }

    void CheckPoints(const TBooksOfPeers& Books)
    {
        QSet<int> Stored, WithPoints;
        ForEachRow(FReading, "SELECT ID FROM LOYALTY_SALE WHERE LOYALTY_EVENT_ID >= 1000", {},
                   [&](const TStatement& Row) { WithPoints += Row.Value(0).toInt(); });
        for (const auto& [Customer, Sale] : FSales.asKeyValueRange()) {
            Stored += Sale.ID;
            Demand(WithPoints.contains(Sale.ID) || !FTestimony.FinishedCustomers.contains(Customer) ||
                       !HasCard(VisitOf(Customer, !Sale.UNP.isEmpty())),
                   "a finished sale has no points", Customer);
        }
        for (const int SaleID : FEarlierBooks.SalesWithPoints)
            Demand(Stored.contains(SaleID), "points were granted for no sale", SaleID);
        for (const int SaleID : WithPoints)
            Demand(Books.SalesWithPoints.contains(SaleID), "a sale only believes that it has points", SaleID);

        // The database has a request for points before the card gives them.
        ForEachRow(FReading,
                   R"(SELECT CARD, SUM(POINTS_GIVEN), SUM(IIF(EVENT_ID IS NULL, 0, POINTS_GIVEN))
                      FROM LOYALTY_SPENT_POINTS
                      GROUP BY CARD)",
                   {}, [&](const TStatement& Row) {
                       const QString Card = Row.Value(0).toString();
                       Demand(FEarlierBooks.SpentPoints[Card] <= Row.Value(1).toDouble() &&
                                  Row.Value(2).toDouble() <= Books.SpentPoints[Card],
                              "a card has given other points than are on record", Card);
                   });
        DemandNone("a discount was paid for with no points",
                   R"(SELECT S.ID
                      FROM LOYALTY_SALE L
                      JOIN SALE S ON S.ID = L.ID
                      WHERE L.LOYALTY_DISCOUNT_SUM > 0
                        AND NOT EXISTS (SELECT 1 FROM LOYALTY_SPENT_POINTS WHERE ENTRY_KEY = S.ENTRY_KEY))");
    }

    // At most one order may be without an answer.
    void CheckOrders(const TBooksOfPeers& Books)
    {
        QSet<QString> Stored;
        int Unsure = 0;
        ForEachRow(FReading, "SELECT ID, SUPPLIER_ORDER_ID FROM WS_ORDER WHERE SUPPLIER_ID = :ID",
                   {{"ID", OrdersSupplier}}, [&](const TStatement& Row) {
                       const QString Order = Row.Value(0).toString();
                       Stored += Order;
                       Unsure += Row.Value(1).isNull();
                       Demand(Row.Value(1).isNull() || Books.Orders.contains(Order),
                              "the supplier lacks an order", Order);
                   });
        Demand(Unsure <= 1, "orders are forgotten", Unsure);
        for (const QString& Order : FEarlierBooks.Orders.keys())
            Demand(Stored.contains(Order), "an order is not on record", Order);
        QSet<int> Sent;
        for (const auto& [Number, Order] : Books.Orders.asKeyValueRange()) {
            const int Packs = Order.Goods.value(OrderedCode);
            Demand(!Sent.contains(Packs), "an order was sent twice", Packs);
            Sent += Packs;
        }
    }

    void CheckFundLists()
    {
        ForEachRow(FReading,
                   R"(SELECT FIRST 1 L.UPDATE_DATE, A.MAX_PRICE
                      FROM NZOK_UPDATE_FIX L
                      JOIN ARTICLE_NZOK A ON A.NZOK_CODE = :CODE
                      WHERE L.FILE_NAME STARTING WITH 'DrugsNew-'
                      ORDER BY L.ID DESC)",
                   {{"CODE", MedicineCode}}, [&](const TStatement& Row) {
                       const int Number = int(DayBeforeLists.daysTo(Row.Value(0).toDate()));
                       Demand(Row.Value(1).value<Currency>() == PriceInList(Number),
                              "a list of the fund is applied by half", Number);
                   });
    }

    void CheckStrays()
    {
        DemandNone("two prescriptions share a number",
                   R"(SELECT PRESCRIPTION_NO
                      FROM PRESCRIPTION
                      WHERE CHAR_LENGTH(AMB_SHEET_NO) = 7 AND PRESCRIPTION_NO > 0
                      GROUP BY PRESCRIPTION_NO
                      HAVING COUNT(*) > 1)");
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

    const TBooksOfPeers FEarlierBooks;
    const TReceipts FEarlierReceipts;
    TTransaction FReading;
    const TTestimony& FTestimony;
    QMultiHash<int, TStoredSale> FSales; // this and the next: by customer
    QSet<int> FVoided;
    TReceipts FReceipts;
};

} // namespace

QStringList Audit(TDatabase& Database, const QStringList& TillFolders, const TTestimony& Testimony,
                  TPeers& Peers)
{
    return TAudit(Database, TillFolders, Testimony, Peers).Faults;
}

QString StateOfSale(TDatabase& Database, const QString& TillFolder, int Customer)
{
    TTransaction Reading(Database, TTransaction::EWait::Snapshot);
    const QVariantList Sale =
        FirstRow(Reading,
                 "SELECT S.IS_TICKET_PRINTED, IIF(P.IS_OWED = 'T', NULL, P.DOCUMENT_ID), N.UNP FROM " +
                     SalesOfCustomer + R"( OWN
                     JOIN SALE S ON S.ID = OWN.ID
                     LEFT JOIN N18_SALE N ON N.ID = S.ID
                     LEFT JOIN PENDING_RECEIPT P ON P.DOCUMENT_ID = S.ID)",
                 Identify(Customer));
    if (Sale.value(0).isNull())
        return "before the commit";
    if (Sale[0] == "T")
        return {};
    if (Sale[1].isNull())
        return "after the commit, before the receipt";
    return HasReceipt(TillFolder, Sale[2].toString(), Customer) ? "after the receipt, before its number"
                                                                : "in the receipt";
}
