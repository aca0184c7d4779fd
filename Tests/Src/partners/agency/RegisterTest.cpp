#include "Platform/db/Statement.h"
#include "Tests/Src/partners/agency/AgencyFixture.h"

#include <cmath>
#include <random>

namespace {

// Changes the documents of a few medicines as the program's windows do, on any day and in any order.
class AgencyRegister : public TAgencyTest {
protected:
    AgencyRegister()
    {
        for (const int Article : {1, 2, 3, 5, 29, 30})
            Link(Article, QString("D%1").arg(Article));
        Change("UPDATE MEASURE SET FACTOR = 20 WHERE ARTICLE_ID = 5 AND IS_ATOMIC = 'T'");
    }

    // The products whose stock at the agency differs from that on the shelves. The shelves are counted
    // without the views that the report uses.
    std::string Disagreement()
    {
        QMap<QString, double> Known = Gateway.Agency.Stock();
        ForEachRow(Pharmacy.Transaction(), R"(
            SELECT C.SESPA_PLS_DRUG_ID, SUM(CAST(L.QUANTITY_LEFT AS DOUBLE PRECISION) / M.FACTOR)
            FROM DELIVERY_ITEM L
            JOIN SESPA_CODE C ON C.ARTICLE_ID = L.ARTICLEID
            JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T'
            GROUP BY 1)",
                   {},
                   [&](const TStatement& Row) { Known[Row.Value(0).toString()] -= Row.Value(1).toDouble(); });
        QStringList Products;
        for (auto Each = Known.begin(); Each != Known.end(); ++Each)
            if (std::abs(Each.value()) > 1e-6)
                Products << QString("%1: the agency has %2 packs more").arg(Each.key()).arg(Each.value());
        QMap<qint64, QDate> Sold;
        ForEachRow(
            Pharmacy.Transaction(),
            "SELECT CAST('2' || I.ID AS BIGINT), S.SALE_DATE FROM SALE_ITEM I JOIN SALE S ON S.ID = I.SALE_ID",
            {}, [&](const TStatement& Row) { Sold[Row.Value(0).toLongLong()] = Row.Value(1).toDate(); });
        for (const TDrugAgency::TTransaction& Known : Gateway.Agency.Transactions())
            if (std::abs(Known.Left) > 1e-6 && Sold.value(Known.ActorNo, Known.Day) != Known.Day)
                Products << QString("%1 is known with another date").arg(Known.ActorNo);
        return Products.join('\n').toStdString();
    }

    // The lines in which the agency and the pharmacy differ, to explain a failure.
    std::string Differences()
    {
        QMap<qint64, double> Told;
        for (const TDrugAgency::TTransaction& Known : Gateway.Agency.Transactions())
            Told[Known.ActorNo] += Known.Left;
        QStringList Lines;
        ForEachRow(Pharmacy.Transaction(), R"(
            SELECT CAST(M.SOURCE || '' || M.LINE_ID AS BIGINT), CAST(M.QUANTITY AS DOUBLE PRECISION) / F.FACTOR,
                   M.QUANTITY || '/' || F.FACTOR || ' held ' || COALESCE(T.QUANTITY, 'null') || '/' || COALESCE(T.ATOMIC_FACTOR, 'null') ||
                   ' id ' || COALESCE(T.SESPA_TRANSACTION_ID, 'null') || ' article ' || M.ARTICLE_ID || ' ' || COALESCE(T.ARTICLE_ID, 'null')
            FROM SESPA_MOVE M
            JOIN MEASURE F ON F.ARTICLE_ID = M.ARTICLE_ID AND F.IS_ATOMIC = 'T'
            LEFT JOIN SESPA_TRANSACTION T ON T.LOCAL_TABLE_INDEX = M.SOURCE AND T.LOCAL_DOCUMENT_ITEM_ID = M.LINE_ID
            WHERE M.DRUG_CODE IS NOT NULL)",
                   {}, [&](const TStatement& Row) {
                       const double Held = Told.take(Row.Value(0).toLongLong());
                       if (std::abs(Held - Row.Value(1).toDouble()) > 1e-4)
                           Lines << QString("%1: the agency holds %2 of %3")
                                        .arg(Row.Value(0).toLongLong())
                                        .arg(Held)
                                        .arg(Row.Value(2).toString());
                   });
        for (auto Each = Told.begin(); Each != Told.end(); ++Each)
            if (std::abs(Each.value()) > 1e-4)
                Lines << QString("%1: gone, the agency holds %2").arg(Each.key()).arg(Each.value());
        return Lines.join('\n').toStdString();
    }
    void Report(const TSespaPeriod& Period)
    {
        const TSespaSending Sending = SendSespaPeriodTransactions(Period);
        Failures += !Sending.Failure.isEmpty();
        EXPECT_EQ(Sending.Problems, 0);
    }

    // Settles transactions without an answer. For each, the user looks up at the agency whether it has less
    // than it was told.
    void Settle()
    {
        QMap<int, bool> IsDone;
        ForEachRow(Pharmacy.Transaction(), R"(
            SELECT T.ID, T.SESPA_TRANSACTION_ID, CAST(W.QUANTITY AS DOUBLE PRECISION) / W.ATOMIC_FACTOR
            FROM SESPA_TRANSACTION T
            JOIN SESPA_TRANSACTION W ON W.SESPA_TRANSACTION_ID = T.SESPA_TRANSACTION_ID
                AND W.LOCAL_TABLE_INDEX = IIF(T.LOCAL_TABLE_INDEX = 4 AND T.QUANTITY < 0, 2, T.LOCAL_TABLE_INDEX)
            WHERE T.STATUS = -1)",
                   {}, [&](const TStatement& Row) {
                       for (const TDrugAgency::TTransaction& Known : Gateway.Agency.Transactions())
                           if (Known.ID == Row.Value(1).toString())
                               IsDone[Row.Value(0).toInt()] =
                                   std::abs(Known.Left - Row.Value(2).toDouble()) > 1e-6;
                   });
        for (auto Open = IsDone.begin(); Open != IsDone.end(); ++Open)
            SettleSespaStorno(Open.key(), Open.value());
    }

    QString SomeSteps(int Most)
    {
        QStringList Steps;
        for (int Left = 1 + int(Random() % Most); Left > 0; --Left)
            try {
                Steps << Step(int(Random() % Kinds));
            } catch (const EAbort&) { // the lot had too little
            }
        return Steps.join(", ");
    }
    QString ReportInTrouble();
    void Try(int Rounds);

    int Any(const QString& From)
    {
        QList<int> IDs;
        ForEachRow(Pharmacy.Transaction(), "SELECT " + From + " ORDER BY 1", {},
                   [&](const TStatement& Row) { IDs << Row.Value(0).toInt(); });
        return IDs.isEmpty() ? 0 : IDs[int(Random() % IDs.size())];
    }
    QDateTime SomeMoment(int DaysBack)
    {
        return Today.addDays(-int(Random() % DaysBack))
            .startOfDay()
            .addSecs(3600 * 8 + int(Random() % 30000));
    }

    QString Step(int Kind);
    static QString Do(const QString& Name, const std::function<void()>& Work)
    {
        ChangeDatabase({lkStock}, Work);
        return Name;
    }
    static void Take(int Lot, int Quantity)
    {
        if (GetQueryValue("SELECT ARES FROM SP_TAKE_QUANTITY(:LOT, :Q)", {{"LOT", Lot}, {"Q", Quantity}}) !=
            "T")
            throw EAbort();
    }
    static void AddToSale(int Sale, int Lot, int Quantity)
    {
        ExecSQL(
            R"(INSERT INTO SALE_ITEM (ID, SALE_ID, DELIVERY_ITEM_ID, ARTICLE_ID, GIVEN_QUANTITY, UNIT_SALE_PRICE)
               SELECT NEXT VALUE FOR SALE_ITEM_ID, :SALE, ID, ARTICLEID, :Q, 5
               FROM DELIVERY_ITEM WHERE ID = :LOT)",
            {{"SALE", Sale}, {"LOT", Lot}, {"Q", Quantity}});
    }
    int NewLot(int Article, int Quantity, int Store, const QDateTime& Moment);
    int NewDocument(int Type, int Lot, int Quantity, const QDateTime& Moment);

    static constexpr int Kinds = 21;
    static inline const QString Linked = " IN (SELECT ARTICLE_ID FROM SESPA_CODE)";
    std::mt19937 Random{7};
    int Failures = 0;
};

int AgencyRegister::NewLot(int Article, int Quantity, int Store, const QDateTime& Moment)
{
    const int Delivery = NextID("DELIVERY_ID"), Parcel = NextID("PARCEL_ID"),
              Lot = NextID("DELIVERY_ITEM_ID");
    ExecSQL(R"(INSERT INTO DELIVERY (ID, DEL_TYPE_ID, DEL_DATE, DOCUMENT_NO, SUPPLIER_ID)
               VALUES (:ID, :STORE, :MOMENT, 900000 + :ID, 2))",
            {{"ID", Delivery}, {"STORE", Store}, {"MOMENT", Moment}});
    ExecSQL(
        "INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO) VALUES (:ID, :ARTICLE, 'R' || CAST(:ID AS INTEGER))",
        {{"ID", Parcel}, {"ARTICLE", Article}});
    ExecSQL(
        R"(INSERT INTO DELIVERY_ITEM (ID, DELIVERY_ID, PARCEL_ID, QUANTITY, QUANTITY_LEFT, SALE_PRICE, BUY_PRICE)
           VALUES (:ID, :DELIVERY, :PARCEL, :Q, :Q, 5, 3))",
        {{"ID", Lot}, {"DELIVERY", Delivery}, {"PARCEL", Parcel}, {"Q", Quantity}});
    return Lot;
}

int AgencyRegister::NewDocument(int Type, int Lot, int Quantity, const QDateTime& Moment)
{
    Take(Lot, -Quantity);
    const int ID = NextID("INV_COR_ID");
    ExecSQL(R"(INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_DATE, DOCUMENT_NO, CUSTOMER_ID)
               VALUES (:ID, :TYPE, :MOMENT, 900000 + :ID, 1))",
            {{"ID", ID}, {"TYPE", Type}, {"MOMENT", Moment}});
    ExecSQL(R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY)
               VALUES (NEXT VALUE FOR INV_COR_ITEM_ID, :DOC, :LOT, :Q))",
            {{"DOC", ID}, {"LOT", Lot}, {"Q", Quantity}});
    return ID;
}

// New documents have a date for which the next report asks. Changed ones may be months old.
QString AgencyRegister::Step(int Kind)
{
    const int Lot = Any("ID FROM DELIVERY_ITEM L WHERE QUANTITY_LEFT >= 20 AND ARTICLEID" + Linked +
                        " AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = L.ID)");
    const int Article = Any("ARTICLE_ID FROM SESPA_CODE");
    const int SaleLine =
        Any("I.ID FROM SALE_ITEM I JOIN SALE S ON S.ID = I.SALE_ID WHERE I.ARTICLE_ID" + Linked +
            " AND NOT EXISTS (SELECT 1 FROM SALE_COR C WHERE C.SALE_ID = S.ID)"
            " AND GIVEN_QUANTITY > 0");
    const int Note = Any("C.ID FROM SALE_COR C JOIN SALE_COR_ITEM I ON I.SALE_COR_ID = C.ID");
    const int Quantity = 1 + int(Random() % 12);
    const QDateTime Moment = SomeMoment(7);
    switch (Kind) {
    case 0:
        return Do("a delivery", [&] { NewLot(Article, 20 * Quantity, 1 + int(Random() % 2), Moment); });
    case 1:
    case 2:
        return Do("a sale", [&] {
            Take(Lot, Quantity);
            const int Sale = NextID("SALE_ID");
            ExecSQL(R"(INSERT INTO SALE (ID, SALE_TYPE_ID, SALE_DATE, DOCUMENT_NO, CUSTOMER_ID)
                       VALUES (:ID, :TYPE, :MOMENT, 900000 + :ID, 1))",
                    {{"ID", Sale}, {"TYPE", Kind}, {"MOMENT", Moment}});
            AddToSale(Sale, Lot, Quantity);
        });
    case 3:
        return Do("a write-off", [&] { NewDocument(3, Lot, -Quantity, Moment); });
    case 4:
        return Do("an inventory", [&] { NewDocument(2, Lot, Quantity - 6, Moment); });
    case 5:
        return Do("a correction of a delivery", [&] { NewDocument(1, Lot, -Quantity, Moment); });
    case 6:
        return Do("a transfer between stores", [&] {
            const int Protocol = NewDocument(10, Lot, -Quantity, Moment);
            const int Received = NewLot(
                GetQueryValue("SELECT ARTICLEID FROM DELIVERY_ITEM WHERE ID = :ID", {{"ID", Lot}}).toInt(),
                Quantity, 2, Moment);
            ExecSQL(
                R"(INSERT INTO STORE_TRANSFER (ID, TRANSFER_DATE, SRC_DEL_TYPE_ID, DEST_DEL_TYPE_ID, SRC_DOC_ID, DEST_DOC_ID)
                   SELECT NEXT VALUE FOR STORE_TRANSFER_ID, CURRENT_DATE, 1, 2, :DOC, DELIVERY_ID
                   FROM DELIVERY_ITEM WHERE ID = :LOT)",
                {{"DOC", Protocol}, {"LOT", Received}});
            ExecSQL(
                R"(INSERT INTO STORE_TRANSFER_ITEM (ID, STORE_TRANSFER_ID, SRC_DEL_ITEM_ID, DEST_DEL_ITEM_ID)
                   SELECT NEXT VALUE FOR STORE_TRANSFER_ITEM_ID, MAX(ID), :OLD, :NEW FROM STORE_TRANSFER)",
                {{"OLD", Lot}, {"NEW", Received}});
        });
    case 7:
    case 8:
        return Do("a line of a sale changes", [&] {
            const int Its =
                GetQueryValue("SELECT DELIVERY_ITEM_ID FROM SALE_ITEM WHERE ID = :ID", {{"ID", SaleLine}})
                    .toInt();
            Take(Its, 1);
            ExecSQL("UPDATE SALE_ITEM SET GIVEN_QUANTITY = GIVEN_QUANTITY + 1 WHERE ID = :ID",
                    {{"ID", SaleLine}});
        });
    case 9:
        return Do("a sale is deleted", [&] {
            ExecSQL("EXECUTE PROCEDURE SP_DELETE_SALE ((SELECT SALE_ID FROM SALE_ITEM WHERE ID = :ID), 12)",
                    {{"ID", SaleLine}});
        });
    case 10:
    case 11:
        return Do("a credit note", [&] {
            const int ID = NextID("SALE_COR_ID");
            ExecSQL(R"(INSERT INTO SALE_COR (ID, SALE_ID, DOCUMENT_NO, DOCUMENT_DATE)
                       SELECT :ID, SALE_ID, 900000 + :ID, :MOMENT FROM SALE_ITEM WHERE ID = :LINE)",
                    {{"ID", ID}, {"MOMENT", Moment}, {"LINE", SaleLine}});
            ExecSQL(R"(INSERT INTO SALE_COR_ITEM (ID, SALE_COR_ID, SALE_ITEM_ID, DELTA_QUANTITY, DELTA_PRICE)
                       SELECT NEXT VALUE FOR SALE_COR_ITEM_ID, :ID, ID, -MINVALUE(GIVEN_QUANTITY, :Q), 0
                       FROM SALE_ITEM WHERE ID = :LINE)",
                    {{"ID", ID}, {"LINE", SaleLine}, {"Q", Quantity}});
            ExecSQL(R"(UPDATE DELIVERY_ITEM L
                       SET QUANTITY_LEFT = QUANTITY_LEFT + (SELECT MINVALUE(GIVEN_QUANTITY, :Q) FROM SALE_ITEM WHERE ID = :LINE)
                       WHERE ID = (SELECT DELIVERY_ITEM_ID FROM SALE_ITEM WHERE ID = :LINE))",
                    {{"LINE", SaleLine}, {"Q", Quantity}});
            if (Kind == 11) // the customer brings the goods back
                ExecSQL("INSERT INTO SESPA_SALE_COR (ID, SESPA_SALE_COR_TYPE_ID) VALUES (:ID, 6)",
                        {{"ID", ID}});
        });
    case 12:
        return Do("a credit note is deleted", [&] {
            GetQueryValue("SELECT ARES FROM SP_DELETE_SALE_COR(:ID)", {{"ID", Note}});
        });
    case 13:
        return Do("a delivery changes", [&] {
            ExecSQL(
                "UPDATE DELIVERY_ITEM SET QUANTITY = QUANTITY + :Q, QUANTITY_LEFT = QUANTITY_LEFT + :Q WHERE ID = :ID",
                {{"Q", Quantity}, {"ID", Lot}});
        });
    case 14:
        return Do("a delivery is deleted", [&] {
            const QVariant Delivery =
                GetQueryValue("SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :ID", {{"ID", Lot}});
            GetQueryValue("SELECT ARES FROM SP_DELETE_DELIVERY_ITEM(:ID, 12)", {{"ID", Lot}});
            ExecSQL(R"(DELETE FROM DELIVERY D
                       WHERE ID = :ID AND NOT EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE DELIVERY_ID = D.ID))",
                    {{"ID", Delivery}});
        });
    case 15:
        return Do("packs get another size", [&] {
            const int Factor =
                GetQueryValue("SELECT FACTOR FROM MEASURE WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'",
                              {{"ID", Article}})
                    .toInt();
            const int New = Factor % 2 || Random() % 2 ? Factor * 2 : Factor / 2;
            if (New > 0 && New < 1000 &&
                GetQueryValue("EXECUTE PROCEDURE SP_CHANGE_ATOMIC_FACTOR(:ID, :OLD, :NEW)",
                              {{"ID", Article}, {"OLD", Factor}, {"NEW", New}}) == "T")
                ExecSQL("UPDATE MEASURE SET FACTOR = :NEW WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'",
                        {{"ID", Article}, {"NEW", New}});
        });
    case 16:
        return Do("an old sale takes from another lot", [&] {
            const int Sale =
                GetQueryValue("SELECT SALE_ID FROM SALE_ITEM WHERE ID = :ID", {{"ID", SaleLine}}).toInt();
            Take(Lot, Quantity);
            ExecSQL("EXECUTE PROCEDURE SP_DELETE_SALE_ITEM(:ID, 12)", {{"ID", SaleLine}});
            AddToSale(Sale, Lot, Quantity);
        });
    case 17:
        return Do("an old sale takes from one lot more", [&] {
            Take(Lot, Quantity);
            AddToSale(
                GetQueryValue("SELECT SALE_ID FROM SALE_ITEM WHERE ID = :ID", {{"ID", SaleLine}}).toInt(),
                Lot, Quantity);
        });
    case 18:
        return Do("an article is linked to another medicine", [&] {
            ExecSQL("UPDATE SESPA_CODE SET SESPA_PLS_DRUG_ID = :CODE WHERE ARTICLE_ID = :ID",
                    {{"ID", Article}, {"CODE", QString("D%1-%2").arg(Article).arg(Quantity)}});
        });
    case 19:
        return Do("a sale is dated otherwise", [&] {
            ExecSQL(R"(UPDATE SALE SET SALE_DATE = DATEADD(-1 DAY TO SALE_DATE)
                       WHERE ID = (SELECT SALE_ID FROM SALE_ITEM WHERE ID = :ID))",
                    {{"ID", SaleLine}});
        });
    default:
        return Do("an article becomes another one", [&] {
            const int Other = Any("ARTICLE_ID FROM SESPA_CODE");
            GetQueryValue("SELECT RESULT FROM SP_TRANSFER_ARTICLE_INTO_OTHER(:ONE, :OTHER)",
                          {{"ONE", Article}, {"OTHER", Other}});
        });
    }
}

// An answer is lost, the gateway fails before it has done anything, or the agency refuses to take something
// back. Then documents change again, and the next report may be sent before the user settles anything.
QString AgencyRegister::ReportInTrouble()
{
    using EFault = TSimulatedGateway::EFault;
    const int Trouble = int(Random() % 5);
    Gateway.Agency.LosesAnswerAfter = Trouble == 1 ? int(Random() % 6) : -1;
    Gateway.Fault = Trouble == 2 ? EFault::Dead : EFault::None;
    Gateway.Agency.RefusesStornos = Trouble == 3;
    Report(LastDays);
    Gateway.Agency.LosesAnswerAfter = -1;
    Gateway.Fault = EFault::None;
    Gateway.Agency.RefusesStornos = false;
    if (Trouble == 0 || Trouble == 4)
        return {};
    const QString Steps = QString(", trouble %1, ").arg(Trouble) + SomeSteps(2);
    if (Random() % 2)
        Report(LastDays);
    Settle();
    Report(LastDays);
    return Steps;
}

void AgencyRegister::Try(int Rounds)
{
    if (const int More = qEnvironmentVariableIntValue("AGENCY_ROUNDS"))
        Rounds = More;
    if (const int Seed = qEnvironmentVariableIntValue("AGENCY_SEED"))
        Random.seed(Seed);
    Report(HalfYear);
    ASSERT_EQ(Disagreement(), "") << "the first report tells everything";
    for (int Round = 0; Round < Rounds; ++Round) {
        QString Steps = SomeSteps(8);
        Steps += ReportInTrouble();
        ASSERT_EQ(Disagreement(), "") << "round " << Round << " after " << qPrintable(Steps) << '\n'
                                      << Differences();
        const int Requests = Gateway.Agency.Requests;
        Report(LastDays);
        ASSERT_EQ(Gateway.Agency.Requests, Requests) << "round " << Round << " after " << qPrintable(Steps);
    }
    EXPECT_GT(Failures, 0);
}

} // namespace

// Whatever happens to documents, the next report corrects what the agency knows. After that there is nothing
// left to tell.
TEST_F(AgencyRegister, EqualsTheShelvesAfterAnyChange)
{
    Try(12);
}

// For a wholesaler, credit notes are movements like others.
TEST_F(AgencyRegister, EqualsTheShelvesOfAWholesaler)
{
    General.SetWholeSalerMode(true);
    Try(6);
}

TEST_F(AgencyRegister, IsMendedWithoutTellingMoreThanHasChanged)
{
    Report(HalfYear);
    // When two articles that are the same medicine are merged,
    // nothing has to be told, however many movements they have.
    const int Requests = Gateway.Agency.Requests;
    const int Other = 900001;
    Change("INSERT INTO ARTICLE (ID, CYR_NAME) VALUES (:ID, 'Същото')", {{"ID", Other}});
    Change(R"(INSERT INTO MEASURE (ID, ARTICLE_ID, FACTOR, IS_ATOMIC, MEASURE_NAME_ID)
              SELECT NEXT VALUE FOR MEASURE_ID, CAST(:ID AS INTEGER), FACTOR, IS_ATOMIC, MEASURE_NAME_ID
              FROM MEASURE WHERE ARTICLE_ID = 1)",
           {{"ID", Other}});
    Do("", [&] {
        ASSERT_EQ(
            GetQueryValue("SELECT RESULT FROM SP_TRANSFER_ARTICLE_INTO_OTHER(1, :OTHER)", {{"OTHER", Other}}),
            "T");
    });
    Report(HalfYear);
    EXPECT_EQ(Gateway.Agency.Requests, Requests);
    EXPECT_TRUE(Gateway.Agency.Stock().contains("D1"));
    EXPECT_EQ(Disagreement(), "");

    // Neither must anything be told when the agency gives a medicine another code.
    Change("INSERT INTO SESPA_PLS (ID, DRUG_ID, IS_ACTIVE) VALUES (-1, 'D2', 'F')");
    Link(2, "D2-new");
    Report(HalfYear);
    EXPECT_EQ(Gateway.Agency.Requests, Requests);
    Link(2, "D2");

    // The agency refuses a whole package because of one line.
    // When the line is corrected, the report is accepted.
    int Lot = 0;
    Do("", [&] { Lot = NewLot(2, 2000000000, 1, SomeMoment(5)); });
    Report(LastDays);
    Report(LastDays);
    EXPECT_EQ(std::exchange(Failures, 0), 2);
    Change("UPDATE DELIVERY_ITEM SET QUANTITY = 60, QUANTITY_LEFT = 60 WHERE ID = :ID", {{"ID", Lot}});
    Report(LastDays);
    EXPECT_EQ(Failures, 0);
    EXPECT_EQ(Disagreement(), "");
}

TEST_F(AgencyRegister, LearnsWhatIsCorrectedAfterTheReport)
{
    Report(HalfYear);
    EXPECT_TRUE(Gateway.Agency.Stock().contains("D3"));
    Change("DELETE FROM SESPA_CODE WHERE ARTICLE_ID = 3"); // the article was linked to a wrong medicine
    Report(HalfYear);
    EXPECT_FALSE(Gateway.Agency.Stock().contains("D3"));

    const int Lot = There("SELECT MAX(ID) FROM DELIVERY_ITEM WHERE ARTICLEID = 2").toInt();
    const auto Held = [&] {
        QString Batch;
        for (const TDrugAgency::TTransaction& Known : Gateway.Agency.Transactions())
            if (Known.ActorNo == QString("1%1").arg(Lot).toLongLong() && Known.Left > 0)
                Batch = Known.BatchNo;
        return Batch;
    };
    Change(
        "UPDATE PARCEL SET PARCEL_NO = 'RIGHT7' WHERE ID = (SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = :ID)",
        {{"ID", Lot}});
    Report(HalfYear);
    EXPECT_EQ(Held(), "RIGHT7");
    const int Before = Gateway.Agency.Requests;
    Change("UPDATE DELIVERY SET SUPPLIER_ID = IIF(SUPPLIER_ID = 2, 3, 2) "
           "WHERE ID = (SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :ID)",
           {{"ID", Lot}});
    Report(HalfYear);
    const int After = Gateway.Agency.Requests;
    EXPECT_GT(After, Before);
    Report(HalfYear);
    EXPECT_EQ(Gateway.Agency.Requests, After) << "once is enough";
    EXPECT_EQ(Disagreement(), "");
}

// Checks what is sent, letter by letter.
TEST_F(AgencyRegister, IsToldInTheAgencysWords)
{
    const int Offset = QDateTime::currentDateTime().offsetFromUtc();
    const QString Zone = Offset == 0 ? "Z"
                                     : QString::asprintf("%c%02d:%02d", Offset < 0 ? '-' : '+',
                                                         qAbs(Offset) / 3600, qAbs(Offset) / 60 % 60);
    const QString User = R"(ws_client_id="tavorin-22" ws_client_password="k7Qv2" sespa_user_name="apteka22" )"
                         R"(sespa_password="m4Xe9")";
    const auto Text = [](const TXMLDocument& Request) {
        return QString::fromUtf8(Request.ToBytes())
            .section("?>", 1)
            .simplified()
            .replace("> <", "><")
            .toStdString();
    };

    TIALTransaction Sale;
    Sale.Source = 2;
    Sale.LineID = 123456789;
    Sale.Moved = -5;
    Sale.ReportDate = QDateTime(QDate(2026, 1, 9), QTime(8, 5, 7, 40));
    Sale.DrugCode = "D1";
    Sale.TrnType = 2;
    Sale.AvailableQty = 25;
    Sale.BatchNo = "A<1";
    Sale.PostCode = "2300";
    Sale.AtomicFactor = 30;
    EXPECT_EQ(
        Text(NewBulkRequest({Sale})),
        (R"(<ial_transactions )" + User +
         R"(><ial_transaction p_actor_reg_no="AP-22-0301" p_report_date="2026-01-09T08:05:07.040)" + Zone +
         R"(" p_drug_code="D1" p_quantity="5" p_trn_type="2" p_recipient_code="" p_available_qty="25" p_notes="" )"
         R"(p_drug_product_code="" p_country="" p_batch_no="A&lt;1" p_actor_trn_no="2123456789" trn_id="0" )"
         R"(p_postcode="2300" p_rcpt_postcode="" atomic_factor="30"/></ial_transactions>)")
            .toStdString());
    EXPECT_EQ(
        Text(NewStornRequest("70000001", 5, 30)),
        (R"(<ial_storn_transaction p_transaction_id="70000001" p_actor_reg_no="AP-22-0301" p_quantity="5" )"
         R"(atomic_factor="30" )" +
         User + "/>")
            .toStdString());
    EXPECT_EQ(Text(NewZeroReportRequest(QDate(2026, 1, 9))),
              (R"(<ial_zero_report p_actor_reg_no="AP-22-0301" p_report_date="2026-01-09T00:00:00.000)" +
               Zone + R"(" p_postcode="2300" )" + User + "/>")
                  .toStdString());
    EXPECT_EQ(
        Text(NewSespaFilterDocument({"eik\t999", "none"})),
        ("<filters " + User + R"(><filter fieldName="eik" fieldValue="999"/></filters>)").toStdString());
}

// For an inventory the pharmacy itself is the recipient, by
// its licence. That may be missing in the agency's settings.
TEST_F(AgencyRegister, NamesThePharmacyAsRecipientOfItsInventories)
{
    Change("DELETE FROM SESPA_SETTINGS WHERE SETTING_NAME = 'CompanyLicenseNumber'");
    Do("", [&] {
        NewDocument(2, Any("ID FROM DELIVERY_ITEM WHERE QUANTITY_LEFT >= 20 AND ARTICLEID = 1"), -3,
                    SomeMoment(5));
    });
    QStringList Recipients;
    ForEachRow(Pharmacy.Transaction(), R"(
        SELECT DISTINCT P_RECIPIENT_CODE
        FROM SP_SPR_SESPA_PERIOD_REPORT(:FROM_DATE, :TO_DATE, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE)
        WHERE P_TRANSACTION_TYPE = 14)",
               SespaParams(LastDays), [&](const TStatement& Row) { Recipients << Row.Value(0).toString(); });
    EXPECT_EQ(Recipients, QStringList{"ОА-0001"});
}
