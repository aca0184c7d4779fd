#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/e-prescriptions/insurance/InsuranceStatus.h"
#include "Src/reports/PersonContext.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Peers/gateway/OtherServices.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QDateTimeEdit>
#include <QLineEdit>

#include <gmock/gmock-matchers.h>

using testing::HasSubstr;
using testing::Not;

class FundProducts : public TOpenPharmacyTest {
protected:
    // Runs a report over ten years. Typed and Chosen are what is entered in the named fields.
    std::string Run(const QString& Name, const QMap<QString, QString>& Typed,
                    const QMap<QString, int>& Chosen = {})
    {
        Answers.Do([=](TForm& Form) {
            Find<QDateTimeEdit>(Form, "dpStartDate")->setDate(QDate::currentDate().addYears(-10));
            for (const auto& [Edit, Text] : Typed.asKeyValueRange())
                Find<TDVEdit>(Form, Edit)->OnValueChanged({}, Text);
            for (const auto& [Combo, Key] : Chosen.asKeyValueRange())
                Find<TDVObjectComboBox>(Form, Combo)->SetKeyValue(Key);
            Find<TAction>(Form, "acConfirm")->Execute();
        });
        return Printed(Name);
    }

    static std::string RowsOf(const QString& Code, const QString& Counted)
    {
        return "Общо редове: " +
               GetQueryValue("SELECT COUNT(" + Counted + R"()
                                                FROM SALE_ITEM I
                                                JOIN PRESCRIPTION P ON P.ID = I.SALE_ID
                                                JOIN ARTICLE_NZOK N ON N.ID = I.ARTICLE_ID
                                                WHERE N.NZOK_CODE = :CODE)",
                             {{"CODE", Code}})
                   .toString()
                   .toStdString() +
               ' ';
    }

    const QString Code = GetQueryValue(R"(SELECT MIN(N.NZOK_CODE)
                                          FROM PRESCRIPTION P
                                          JOIN SALE_ITEM I ON I.SALE_ID = P.ID
                                          JOIN ARTICLE_NZOK N ON N.ID = I.ARTICLE_ID)")
                             .toString();
    const QMap<QString, QString> OnlyIt{{"edStartArticle", Code}, {"edEndArticle", Code}};
};

TEST_F(FundProducts, ARangeOfCodesNarrowsAndWhatIsInactiveOrWasTakenBackIsLeftOut)
{
    const QString Reported = "Отчетени продукти по рецепти на НЗОК";
    EXPECT_THAT(Run(Reported, OnlyIt), HasSubstr(RowsOf(Code, "*")));
    const QString Filled = "Справка за изпълнени рецепти - от лек. до лек.";
    EXPECT_THAT(Run(Filled, OnlyIt), HasSubstr(RowsOf(Code, "DISTINCT P.ID")));

    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F' WHERE NZOK_CODE = :CODE", {{"CODE", Code}});
    const QMap<QString, QString> Any{{"edStartArticle", ""}, {"edEndArticle", ""}};
    EXPECT_THAT(Run(Reported, Any), Not(HasSubstr(Code.toStdString())));
    EXPECT_THAT(Run(Filled, Any), HasSubstr(Code.toStdString()));

    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'T'");
    Change(R"(UPDATE N18_SALE SET IS_STORNED = 'T'
              WHERE ID IN (SELECT I.SALE_ID
                           FROM SALE_ITEM I
                           JOIN ARTICLE_NZOK N ON N.ID = I.ARTICLE_ID
                           WHERE N.NZOK_CODE = :CODE))",
           {{"CODE", Code}});
    for (const QString& Name : {Reported, Filled})
        EXPECT_THAT(Run(Name, Any), Not(HasSubstr(Code.toStdString())));
}

TEST_F(FundProducts, WhatWasSoldKeepsTheCodeUnderWhichTheFundKnowsIt)
{
    Change(R"(UPDATE SALE_ITEM
              SET SOLD_AS = 'ZZ999', IS_STORNED = 'T'
              WHERE ARTICLE_ID = (SELECT ID FROM ARTICLE_NZOK WHERE NZOK_CODE = :CODE))",
           {{"CODE", Code}});
    EXPECT_THAT(Run("Справка за изпълнени рецепти - от лек. до лек.", OnlyIt), HasSubstr("ZZ999"));
    EXPECT_THAT(Run("Справка за сторнирани стоки - НЗОК", {}), HasSubstr("ZZ999"));
}

TEST_F(FundProducts, NamedMedicinesAreListedWhateverTheGroup)
{
    const std::string Text = Run("Справка за изпълнени рецепти - за няколко лекарства",
                                 {{"edArticleItem0", Code}}, {{"cbArticleGroup", 3}});
    EXPECT_THAT(Text, HasSubstr(RowsOf(Code, "DISTINCT P.ID")));
    EXPECT_THAT(Text, Not(HasSubstr("Група стоки")));
    EXPECT_THAT(Text, HasSubstr("Договор № 22-0001"));
}

TEST_F(FundProducts, AWriteOffHasItsOwnReasonOrThatOfItsType)
{
    const QVariant Lot = GetQueryValue(R"(SELECT MIN(L.ID)
                                          FROM DELIVERY_ITEM L
                                          JOIN ARTICLE_NZOK N ON N.ID = L.ARTICLEID
                                          WHERE L.QUANTITY_LEFT > 20)");
    const std::tuple<int, int, QVariant> Documents[]{{7, 2, {}}, {11, 3, 8}, {6, 5, {}}, {3, 7, {}}};
    for (const auto& [Type, Quantity, Reason] : Documents)
        ChangeDatabase({}, [&, ID = NextID("INV_COR_ID")] {
            ExecSQL(R"(INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_DATE, DOCUMENT_NO)
                       VALUES (:ID, :KIND, CURRENT_DATE, 900))",
                    {{"ID", ID}, {"KIND", Type}});
            ExecSQL("INSERT INTO INV_COR_ADD (ID, REASON_ID) VALUES (:ID, :REASON)",
                    {{"ID", ID}, {"REASON", Reason}});
            ExecSQL(R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY)
                       VALUES (NEXT VALUE FOR INV_COR_ITEM_ID, :ID, :LOT, :QUANTITY))",
                    {{"ID", ID}, {"LOT", Lot}, {"QUANTITY", -Quantity}});
            ExecSQL("UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY_LEFT - :QUANTITY WHERE ID = :LOT",
                    {{"QUANTITY", Quantity}, {"LOT", Lot}});
        });

    const QString Name = "Справка за изписв. на кол. от налич. на лек. по НЗОК - от лек. до лек.";
    const std::string Stolen = Run(Name, {}, {{"cbReasonNZOK", 8}});
    EXPECT_THAT(Stolen, HasSubstr(" 3 Табл. Протокол НЗОК"));
    EXPECT_THAT(Stolen, HasSubstr("Общо редове: 1 "));
    const std::string All = Run(Name, {}, {{"cbReasonNZOK", -1}});
    EXPECT_THAT(All, HasSubstr("Бракуване и унищожаване"));
    EXPECT_THAT(All, HasSubstr("Общо редове: 4 ")) << "with the protocol of the sample";
}

TEST_F(FundProducts, TheInsuranceStatusGathersTheMissedMonthsByYear)
{
    TTestGateway Gateway;
    Answers.Do([&](TForm& Form) {
        for (const char* EGN : {"8505179802", SampleUninsuredEGN}) {
            EnterText(Find<QLineEdit>(Form, "edEgn"), EGN);
            if (EGN != QString(SampleUninsuredEGN))
                Answers.Click("OK");
            Find<TAction>(Form, "acConfirm")->Execute();
        }
    });
    const int Year = QDate::currentDate().year() - 2;
    const std::string Text = Printed(InsuranceStatusReport);
    EXPECT_THAT(Text,
                HasSubstr(QString("от НОЕМВРИ/%1 до ФЕВРУАРИ/%2").arg(Year).arg(Year + 1).toStdString()));
    EXPECT_THAT(Text, HasSubstr(QString("%1 11, 12 %2 1, 2").arg(Year).arg(Year + 1).toStdString()));
    EXPECT_THAT(Text, HasSubstr("С ПРЕКЪСНАТИ"));

    TZdravnoosiguritelenStatusData Question;
    Question.EGN = "123";
    EXPECT_REFUSAL(Printed(InsuranceStatusReport, &Question), "Лицето не е открито в регистъра");
    Question.EGN = THealthSystem::SampleEGN;
    Gateway.Fault = TSimulatedGateway::EFault::Empty;
    EXPECT_REFUSAL(Printed(InsuranceStatusReport, &Question), "Отговорът на НАП не може да бъде прочетен");
    Gateway.Fault = TSimulatedGateway::EFault::None;
    EXPECT_THAT(Printed(InsuranceStatusReport, &Question),
                testing::AllOf(HasSubstr("непрекъснати"), Not(HasSubstr("Месеци"))));
}

TEST_F(FundProducts, DispensedMedicinesAreAskedForTheGivenDoctorAndOtherwiseForTheLastOne)
{
    const auto Shown = [&](QObject* Context, const std::function<void(TForm&, TDVEdit&)>& Work) {
        QString Doctor;
        Answers.Do([&](TForm& Form) {
            auto& Edit = *Find<TDVEdit>(Form, "edDoctor");
            Doctor = Edit.text();
            Work(Form, Edit);
            Find<TAction>(Form, "acConfirm")->Execute();
        });
        Printed("Отпуснати лекарства от лекар - НЗОК", Context);
        return Doctor;
    };
    TPersonReportContext Second(2);
    Shown(nullptr, [](TForm&, TDVEdit& Edit) { Edit.OnValueChanged({}, "1"); });
    EXPECT_EQ(Shown(&Second,
                    [&](TForm& Form, TDVEdit& Edit) {
                        Answers.CloseWith(mrCancel);
                        Find<TAction>(Form, "acLookup")->Execute();
                        EXPECT_EQ(Edit.text(), ""); // no patient was chosen
                        Edit.OnValueChanged({}, "3");
                    }),
              "2");
    EXPECT_EQ(Shown(nullptr, [](TForm&, TDVEdit&) {}), "3");
}
