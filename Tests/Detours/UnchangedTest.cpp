#include "Platform/reports/ReportPreview.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/customers/record/Customer.h"
#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/orders/lines/SupplierOrder.h"
#include "Src/orders/window/OrderForm.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/Stock.h"
#include "Tests/Detours/Events.h"
#include "Tests/Support/Windows.h"

#include <QAbstractButton>
#include <QPlainTextEdit>
#include <QSpinBox>

namespace {

// Opens a stored document or card, goes through all fields with Enter and confirms. Afterwards everything
// must be as it was before.
class Unchanged : public TEventfulPharmacy, protected TAtTheKeyboard {
protected:
    Unchanged()
    {
        InstallReports();
        RegisterReportCatalogue();
        Reports.emplace(nullptr);
    }

    using TTables = QMap<QString, QStringList>;

    static TTables AllTables()
    {
        TTables Tables;
        const QStringList Names = FillStringsFromQuery(R"(SELECT TRIM(RDB$RELATION_NAME) NAME
                                                          FROM RDB$RELATIONS
                                                          WHERE RDB$SYSTEM_FLAG = 0 AND RDB$VIEW_BLR IS NULL
                                                            AND RDB$RELATION_NAME NOT IN ('LAST_UNIT', 'TVN_ENV_VARS'))",
                                                       "NAME");
        for (const QString& Name : Names)
            Tables[Name] = TextOf("SELECT * FROM " + Name).split('\n');
        return Tables;
    }

    // Presses Enter in each field, up to the first row of a
    // list. A remark takes Enter for itself, so Tab leaves it.
    static void GoThrough(TForm& Form)
    {
        bool IsThrough = false;
        for (int Field = 0; Field < 40 && Form.isVisible() && !IsThrough; ++Field) {
            IsThrough = qobject_cast<TGrid*>(Form.focusWidget());
            if (qobject_cast<QAbstractButton*>(Form.focusWidget()))
                break;
            Press(qobject_cast<QPlainTextEdit*>(Form.focusWidget()) ? Qt::Key_Tab : Qt::Key_Return);
        }
        if (!Form.isVisible())
            return;
        Return(Form);
        Press(Qt::Key_Return, Qt::ControlModifier);
    }

    void Open(int DocumentNo)
    {
        Answers.DoOtherwise([DocumentNo](TForm& Form) {
            if (auto* No = Form.findChild<QSpinBox*>("edDocumentNo")) {
                No->setValue(DocumentNo);
                Press(Qt::Key_Return);
            } else if (dynamic_cast<TReportPreview*>(&Form) || Form.findChild<TGrid*>("dgrRecords"))
                Form.CloseWith(mrCancel);
            else
                GoThrough(Form);
        });
    }

    static void ExpectUnchanged(const char* What, const std::function<void()>& OpenAndConfirm)
    {
        SCOPED_TRACE(What);
        const TTables Before = AllTables();
        OpenAndConfirm();
        const TTables After = AllTables();
        for (const auto& [Name, Rows] : After.asKeyValueRange()) {
            QStringList New = Rows, Old = Before.value(Name);
            for (const QString& Row : Rows)
                if (Old.removeOne(Row))
                    New.removeOne(Row);
            EXPECT_EQ(New.join('\n'), Old.join('\n')) << qPrintable(Name);
        }
    }

    // Splits a row in two, as older databases have it.
    static void SplitRow(int DocumentID, int LotID, int Units)
    {
        ChangeDatabase({lkStock}, [&] {
            ExecSQL(
                R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY, OLD_QUANTITY_LEFT)
                   SELECT NEXT VALUE FOR INV_COR_ITEM_ID, :DOC, ID, 0 - :UNITS, QUANTITY_LEFT
                   FROM DELIVERY_ITEM
                   WHERE ID = :LOT)",
                {{"DOC", DocumentID}, {"LOT", LotID}, {"UNITS", Units}});
            ExecSQL("UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY_LEFT - :UNITS WHERE ID = :LOT",
                    {{"UNITS", Units}, {"LOT", LotID}});
        });
    }

    const int Goods = NewGoods(), Lot = Receive(Goods);
    std::optional<TReportController> Reports;
};

} // namespace

TEST_F(Unchanged, AGoodsReceipt)
{
    TDelivery Receipt;
    Receipt.LoadByID(
        GetQueryValue("SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :ID", {{"ID", Lot}}).toInt());
    ExpectUnchanged("with a line opened", [&] {
        Answers.Do(GoThrough); // the document's header
        Answers.Do([](TForm& Editor) {
            RunAction(Editor, "acEdit");
            for (int Field = 0; Field < 20 && Find<QWidget>(Editor, "lblEdit")->isVisible(); ++Field)
                Press(Qt::Key_Return);
            RunAction(Editor, "acFinish");
        });
        Answers.Click("acOK");
        ReceiveGoods(dkFreeSale, Receipt.DOCUMENT_NO(), false);
    });
}

TEST_F(Unchanged, AProtocolThatHasALotInTwoRows)
{
    TIzpisvane Protocol(ikProtocol, false);
    Protocol.PrepareNew("проба");
    TIzpisvaneArticle& Line = Protocol.ArticleFor(Goods);
    Line.Items = Protocol.OfferedLots(Line);
    Line.Items[0].GivenQuantity = 5;
    Protocol.Save();
    SplitRow(Protocol.ID, Lot, 3);
    Open(Protocol.DocumentNo);
    ExpectUnchanged("protocol", [] { DiscardWithProtocol(); });
    EXPECT_THAT(Answers.Seen().join("\n---\n").toStdString(), testing::HasSubstr("Стр. 1 от 1")); // it was confirmed, and is printed

    Protocol.Load(Protocol.ID); // giving one unit less gives it back to the lot
    EXPECT_EQ(Protocol.Articles[0].Items[0].GivenQuantity, 8);
    Protocol.Articles[0].Items[0].GivenQuantity = 7;
    Protocol.Save();
    EXPECT_EQ(Left(Lot), 13);
}

TEST_F(Unchanged, ACorrectionThatHasALotInTwoRows)
{
    CorrectLot(Lot, {.Packs = -5});
    const QVariantList Correction =
        GetQueryValue(
            "SELECT FIRST 1 ID, DOCUMENT_NO FROM INV_COR WHERE DOCUMENT_TYPE_ID = 1 ORDER BY ID DESC")
            .toList();
    SplitRow(Correction[0].toInt(), Lot, 3);
    Open(Correction[1].toInt());
    ExpectUnchanged("correction", [] { CorrectFreeSaleDelivery(); });
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("Стр. 1 от 1"));
}

TEST_F(Unchanged, AnOrderAndTheCards)
{
    TOrderLines Lines;
    for (TOrderedArticle& Article : ReadArticles({}, {2, 7}))
        Lines.Add().Article = std::move(Article);
    Open(StoreSupplierOrder(Lines, 0, dkFreeSale));
    ExpectUnchanged("order", [] {
        TOrderForm Form;
        ASSERT_TRUE(Form.OpenOrder());
        RunAction(Form, "acOk");
    });
    ExpectUnchanged("article", [] { EditArticleCard(2); });
    ExpectUnchanged("medicine",
                    [] { EditArticleCard(GetQueryValue("SELECT MIN(ID) FROM ARTICLE_NZOK").toInt()); });
    ExpectUnchanged("customer", [] {
        TCustomer Customer;
        ASSERT_TRUE(Customer.Load(GetQueryValue("SELECT MIN(ID) FROM PATIENT WHERE ID > 0").toInt()));
        Customer.EditWithDialog(nullptr);
    });
}
