#include "Platform/data/MemTable.h"
#include "Platform/db/Statement.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/fund/ChosenMedicines.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/report-catalogue/stock/TurnoverDialog.h"
#include "Src/stock/issues/Izpisvane.h"

#include <map>

// What came into the fund's store, what left it, and what is there.

namespace {

// Adds the medicines that the fund treats as one product with a chosen one.
QSet<int> WithLinked(TTransaction& Transaction, QSet<int> IDs)
{
    QHash<int, QString> ProductOf;
    QSet<QString> Products;
    ForEachRow(
        Transaction,
        "SELECT AN.ID, M.CPR_CODE FROM NHIF_MAPPING M JOIN ARTICLE_NZOK AN ON AN.NZOK_CODE = M.NZOK_CODE "
        "WHERE M.CPR_CODE <> ''",
        {}, [&](const TStatement& Row) {
            const int ID = Row.Value(0).toInt();
            ProductOf[ID] = Row.Value(1).toString();
            if (IDs.contains(ID))
                Products.insert(ProductOf[ID]);
        });
    for (const auto& [ID, Product] : ProductOf.asKeyValueRange())
        if (Products.contains(Product))
            IDs.insert(ID);
    return IDs;
}

struct TArticleDateParamDialog : TRptCommonParamDialog {
    PARAMETER(bool, IncludeLinkedArticles, "Включи и свързаните стоки");
    PARAMETER(bool, ExcludeTransfers, "Не включвай доставките от доставчик \"НЗОК АВТ. ТРАНСФЕР НА КОДОВЕ\"");

    TArticleDateParamDialog()
        : TRptCommonParamDialog({Required(riArticleByNZOKCode), riHalfMonth, riSort, riOwn})
    {
        Caption = "Приход на лекарства";
        SettingsName = "FundReceipts";
        OffersNotSalable = true; // goods came while the fund still paid for them
        SortFields = {{"DEL_DATE", "По дата на доставка"},
                      {"SUPPLIER_NAME, DEL_DATE", "По доставчик"},
                      {"QUANTITY", "По получено количество"}};
    }
};

class TPrihodLekarstvaNZOKReportData : public TAskingReport<TArticleDateParamDialog> {
    void Prepare(const TArticleDateParamDialog& P) override
    {
        QSet<int> IDs{P.ArticleID};
        if (P.IncludeLinkedArticles)
            IDs = WithLinked(Transaction(), IDs);
        const QString OfArticles = Only("L.ARTICLE_ID", IDs.values());
        AddQuery(
            "DBPrihodLekarstvaNZOK",
            R"(SELECT L.DEL_DATE DELIVERY_DATE, (SELECT SUPPLIER_NAME FROM LOT WHERE ID = FN_FIRST_LOT(L.ID)) SUPPLIER_NAME, L.STICKER, L.DOCUMENT_NO, L.INVOICE_NO, L.INVOICE_DATE,
                      L.PARCEL_NO, L.EXPIRY_DATE, N.NZOK_CODE, L.SALE_PRICE,
                      L.QUANTITY / CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) QUANTITY
               FROM LOT L
               JOIN ARTICLE_NZOK N ON N.ID = L.ARTICLE_ID
               LEFT JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLE_ID AND M.IS_ATOMIC = 'T'
               WHERE L.DEL_TYPE_ID = 2 AND L.DEL_DATE >= :SINCE AND L.DEL_DATE < :UNTIL)" +
                OfArticles +
                (P.ExcludeTransfers ? QString(" AND L.SUPPLIER_ID <> %1").arg(CodeTransferPartnerID) : "") +
                " ORDER BY " + P.SortExpression,
            P.Moments());
        AddQuery("KartonNaStoka_ArticleInfo",
                 "SELECT * FROM ARTICLE A JOIN ARTICLE_NZOK N ON N.ID = A.ID WHERE A.ID = :ID",
                 {{"ID", P.ArticleID}});
        AddQuery(
            "Nali4nostVNa4aloto",
            R"(SELECT COALESCE(SUM(B.NACHALNO_SALDO / CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION)), 0) NALI4NOST_NA4ALO
               FROM ARTICLE_NZOK L
               LEFT JOIN MEASURE M ON M.ARTICLE_ID = L.ID AND M.IS_ATOMIC = 'T'
               LEFT JOIN SP_SPR_KARTON_STOKA_NACH_SALDO(L.ID, :START_DATE, 2, 2) B ON TRUE
               WHERE TRUE)" +
                Only("L.ID", IDs.values()),
            {{"START_DATE", P.StartDate}});
    }
};

struct TPrilovenie10ParamDialog : TRptCommonParamDialog {
    PARAMETER(int, PrescriptionType, "Тип рецепта:", fkAll,
              FundKindItems({fkPlain, fkFundsProtocol, fkSpecialistsProtocol, fkFree, fkGroup1A, fkGroup1B,
                             fkGroup1C, fkFullyPaid}));
    PARAMETER(bool, ActiveArticlesOnly, "Само за активни стоки", true);
    PARAMETER(bool, IncludeLinkedArticles, "Включи и свързаните стоки");
    PARAMETER(bool, ExcludeTransfers,
              "Не включвай движението по доставчик/клиент \"НЗОК АВТ. ТРАНСФЕР НА КОДОВЕ\"");

    TPrilovenie10ParamDialog() : TRptCommonParamDialog({riNZOKCodeRange, riLastHalfMonth, riSort, riOwn})
    {
        Caption = "Приход, разход, наличност на лекарства - НЗОК";
        SettingsName = "FundMoves";
        NotRemembered = {"ActiveArticlesOnly"};
        SortFields = {{"ANZOK_NZOK_CODE;SALE_DATE", "По НЗОК код"},
                      {"ARTICLE_NAME;SALE_DATE", "По наименование на стоката"}};
    }

    bool IsOneMedicine() const
    {
        return StartArticle.ArticleID != All && StartArticle.ArticleID == EndArticle.ArticleID;
    }
};

// A row for each medicine with its stock before and after the period. A single chosen medicine has a row for
// each of its documents, with the number of the prescription and the stock after the document.
class TPrihodRazhodLekarstvaNZOKReportData : public TAskingReport<TPrilovenie10ParamDialog> {
    struct TDocument {
        QDateTime At;
        QVariant PrescriptionNo;
        int Units;
        bool IsListed;
    };
    struct TMoved {
        int Before = 0, Came = 0, Went = 0, After = 0; // in the smallest unit
        std::vector<TDocument> Documents;
    };
    using TMoves = std::map<int, TMoved>; // by article

    void Prepare(const TPrilovenie10ParamDialog& P) override
    {
        TChosenMedicines Chosen(P);
        Chosen.AddKind(P.PrescriptionType, P.StartDate);
        if (P.ActiveArticlesOnly)
            Chosen.OnlyActive(P.StartDate);
        FIDs = MedicineIDs(Transaction(), Chosen);
        if (P.IncludeLinkedArticles)
            FIDs = WithLinked(Transaction(), FIDs);
        using enum TFieldType;
        auto Rows = std::make_unique<TMemTable>(TFieldDefs{{"ANZOK_NZOK_CODE", String},
                                                           {"ARTICLE_NAME", String},
                                                           {"SALE_DATE", DateTime},
                                                           {"PRESCRIPTION_NO", Integer},
                                                           {"OPENING", Float},
                                                           {"RECEIVED", Float},
                                                           {"ISSUED", Float},
                                                           {"CLOSING", Float}});
        Rows->Open();
        ReadAhead(Transaction(), [&] { Read(P, *Rows); });
        Rows->SortBy(P.SortExpression);
        Rows->First();
        AddRows("DBPrihodRazhodLekarstvaNZOK", std::move(Rows));
        AddValues({{"IsOneMedicine", FlagText(P.IsOneMedicine())}});
    }

    void Read(const TPrilovenie10ParamDialog& P, TMemTable& Rows)
    {
        TMoves Moved;
        for (const int ID : FIDs)
            Moved[ID];
        ReadStock(Moved);
        ReadMoves(P, Moved);
        AddRowsOf(Moved, Rows);
    }

    void ReadStock(TMoves& Moved)
    {
        ForEachRow(Transaction(), R"(
            SELECT L.ARTICLEID, SUM(L.QUANTITY_LEFT)
            FROM DELIVERY_ITEM L
            JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
            WHERE D.DEL_TYPE_ID = 2 AND L.QUANTITY_LEFT <> 0
            GROUP BY L.ARTICLEID)",
                   {}, [&](const TStatement& Row) {
                       if (const auto Of = Moved.find(Row.Value(0).toInt()); Of != Moved.end())
                           Of->second.Before = Of->second.After = Row.Value(1).toInt();
                   });
    }

    // Goes back from today's stock, so all movements since the first day count.
    void ReadMoves(const TPrilovenie10ParamDialog& P, TMoves& Moved)
    {
        const QDateTime Until = P.Until();
        ForEachRow(Transaction(),
                   QString(R"(
            SELECT M.ARTICLE_ID, M.MOVED_AT, M.QUANTITY, IIF(M.SOURCE = 2, (SELECT PRESCRIPTION_NO FROM PRESCRIPTION WHERE ID = M.DOC_ID), NULL),
                   IIF(%1 AND EXISTS (SELECT 1
                                      FROM STORE_TRANSFER T
                                      JOIN DELIVERY D ON D.ID = T.DEST_DOC_ID
                                      WHERE D.SUPPLIER_ID = %2 AND (M.SOURCE = 1 AND T.DEST_DOC_ID = M.DOC_ID
                                                                    OR M.SOURCE = 3 AND T.SRC_DOC_ID = M.DOC_ID)), 1, 0)
            FROM STOCK_MOVE M
            WHERE M.MOVED_AT >= :SINCE AND M.DEL_TYPE_ID + 0 = 2)")
                       .arg(P.ExcludeTransfers ? "TRUE" : "FALSE")
                       .arg(CodeTransferPartnerID),
                   {{"SINCE", P.From()}}, [&](const TStatement& Row) {
                       const auto Found = Moved.find(Row.Value(0).toInt());
                       if (Found == Moved.end())
                           return;
                       TMoved& Of = Found->second;
                       const int Units = Row.Value(2).toInt();
                       Of.Before -= Units;
                       if (Row.Value(1).toDateTime() >= Until) {
                           Of.After -= Units;
                           return;
                       }
                       const bool IsListed = Row.Value(4).toInt() == 0;
                       if (IsListed)
                           (Units > 0 ? Of.Came : Of.Went) += std::abs(Units);
                       if (P.IsOneMedicine())
                           Of.Documents.push_back({Row.Value(1).toDateTime(), Row.Value(3), Units, IsListed});
                   });
    }

    void AddRowsOf(TMoves& Moved, TMemTable& Rows)
    {
        QHash<int, std::tuple<QString, QString, double>> Names;
        ForEachRow(Transaction(), R"(
            SELECT A.ID, N.NZOK_CODE, A.CYR_NAME, COALESCE(M.FACTOR, 1)
            FROM ARTICLE A
            JOIN ARTICLE_NZOK N ON N.ID = A.ID
            LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T')",
                   {}, [&](const TStatement& Row) {
                       Names[Row.Value(0).toInt()] = {Row.Value(1).toString(), Row.Value(2).toString(),
                                                      Row.Value(3).toDouble()};
                   });
        for (auto& [ID, Of] : Moved) {
            const auto& [Code, Name, Pack] = Names[ID];
            const auto Add = [&](const QVariant& At, const QVariant& No, int Before, int Came, int Went,
                                 int After) {
                Rows.AppendRow({Code, Name, At, No, Before / Pack, Came / Pack, Went / Pack, After / Pack});
            };
            std::ranges::stable_sort(Of.Documents, {}, &TDocument::At);
            int Stock = Of.Before;
            for (const auto& [At, No, Units, IsListed] : Of.Documents) {
                Stock += Units;
                if (IsListed)
                    Add(At, No, Stock - Units, std::max(Units, 0), std::max(-Units, 0), Stock);
            }
            const bool IsSummed = std::ranges::none_of(Of.Documents, &TDocument::IsListed);
            if (IsSummed && (Of.Before != 0 || Of.Came != 0 || Of.Went != 0 || Of.After != 0))
                Add({}, {}, Of.Before, Of.Came, Of.Went, Of.After);
        }
    }

    QSet<int> FIDs;
};

struct TStartEndDateNZOKCodeParamDialog : TTurnoverDialog {
    PARAMETER(int, PrescriptionType, "Тип рецепта:", fkAll,
              FundKindItems({fkPlain, fkFundsProtocol, fkSpecialistsProtocol, fkFree, fkNotFree, fkGroup1A,
                             fkGroup1B, fkGroup1C, fkChronic}));
    PARAMETER(bool, BySticker, "Според стикер на позициите от доставките");

    TStartEndDateNZOKCodeParamDialog()
    {
        Caption = "Оборотна ведомост по лекарства";
        SettingsName = "FundTurnover";
        OnlyFundStore();
        InputParams.insert(InputParams.end() - 1, {Forgotten(riNZOKCodeRange), riSupplier});
        SortFields[1] = {"ARTICLE_NZOK_CODE", "По код по НЗОК"};
    }
};

class TOborotnaWedomostPoLekarstvaReportData : public TAskingReport<TStartEndDateNZOKCodeParamDialog> {
    void Prepare(const TStartEndDateNZOKCodeParamDialog& P) override
    {
        TChosenMedicines Chosen(P);
        Chosen.AddKind(P.PrescriptionType, P.StartDate);
        TTurnoverChoice Choice = P.Choice();
        Choice.Lots.Articles = MedicineIDs(Transaction(), Chosen);
        if (P.BySticker && P.SupplierID != P.All) {
            Choice.Lots.OfDeliveries = " AND DELIVERY_TYPE_ID = 2";
            Choice.Lots.OfLots =
                QString(" AND L.STICKER = (SELECT STICKER FROM SUPPLIER WHERE ID = %1)").arg(P.SupplierID);
        }
        AddRows("OborotnaWedomostPoLekarstva", TurnoverRows(Transaction(), Choice));
        AddValues({{"SupplierName", P.SupplierName}});
    }
};

struct TEndDateNZOKCodeParamDialog : TRptCommonParamDialog {
    TEndDateNZOKCodeParamDialog() : TRptCommonParamDialog({riMonth, riSupplier})
    {
        Caption = "Обобщена справка за наличните кол. от лек. продукти, заплащани на доставчик";
        const QDate Today = N18Date(), Tomorrow = Today.addDays(1); // the last whole month
        EndDate = Tomorrow.day() == 1 ? Today : QDate(Today.year(), Today.month(), 1).addDays(-1);
        StartDate = QDate(EndDate.year(), EndDate.month(), 1);
    }
};

// What the fund pays to the suppliers. All that left the store counts as spent.
class TOborotnaWedomostObobshtenaSprawkaReportData : public TAskingReport<TEndDateNZOKCodeParamDialog> {
    void Prepare(const TEndDateNZOKCodeParamDialog& P) override
    {
        TChosenMedicines Free(P);
        Free.AddKind(fkFree, P.StartDate);
        TTurnoverChoice Choice;
        Choice.StartDate = P.StartDate;
        Choice.EndDate = P.EndDate;
        Choice.Lots.Articles = MedicineIDs(Transaction(), Free);
        Choice.Lots.OfDeliveries =
            Only("DELIVERY_TYPE_ID", StoreID(dkNZOK)) + Only("SUPPLIER_ID", P.SupplierID);
        Choice.OrderBy = "ARTICLE_NZOK_CODE";
        AddRows("OborotnaWedomostObob6tenaSprawka", TurnoverRows(Transaction(), Choice));
        AddValues({{"SupplierName", P.SupplierName}});
    }
};

} // namespace

void RegisterFundMoves()
{
    RegisterAskingReport<TPrihodLekarstvaNZOKReportData>("Приход на лекарства - НЗОК");
    RegisterAskingReport<TPrihodRazhodLekarstvaNZOKReportData>(
        "Приход, разход, наличност на лекарства - НЗОК");
    RegisterAskingReport<TOborotnaWedomostPoLekarstvaReportData>("Оборотна ведомост по лекарства");
    RegisterAskingReport<TOborotnaWedomostObobshtenaSprawkaReportData>(
        "Обобщена справка за движението на лекарствени средства по НЗОК");
}
