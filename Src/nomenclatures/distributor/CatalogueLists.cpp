// What the distributor's seven files hold.

#include "Platform/db/Statement.h"
#include "Src/core/database/DataModule.h"
#include "Src/nomenclatures/distributor/Catalogue.h"

#include <QDir>

namespace {

const TRowFile Goods{"VERMAKCust.XML",
                     "стоки",
                     {{"ArticleID", "ID", vkInteger},
                      {"ProducerID", "PRODUCER_ID", vkInteger},
                      {"CyrName", "NAME", vkText, 100},
                      {"NZOKCode", "NZOK_CODE", vkText, 5},
                      {"isDrug", "IS_DRUG"},
                      {"DiscountPercent", "DISCOUNT", vkNumber},
                      {"NZOKDiscountPercent", "NZOK_DISCOUNT", vkNumber},
                      {"SalePrice", "PRICE", vkMoney},
                      {"SalePriceNoDisc", "PRICE_NODISCOUNT", vkMoney},
                      {"NZOKSalePrice", "NZOK_PRICE", vkMoney},
                      {"NZOKSalePriceNoDisc", "NZOK_PRICE_NODISCOUNT", vkMoney},
                      {"BasePrice", "BASE_PRICE", vkMoney},
                      {"NZOKBasePrice", "NZOK_BASE_PRICE", vkMoney},
                      {"ExpiryDate", "EXPIRY_DATE", vkDate},
                      {"InternetProhibition", "INTERNET_PROHIBITION", vkInteger},
                      {"IsInZEMMYprogram", "ZEMMY_TYPE", vkText, 1}},
                     IntoTable("ARTICLE_ORVEL"),
                     [](TRow& Row) {
                         Row["IS_DRUG"] = Row["IS_DRUG"].toString() == "True" ? "T" : "F";
                         Row["ZEMMY_TYPE"] = Row["ZEMMY_TYPE"].toString().toInt();
                         return Row["ID"].toInt() > 0;
                     }};

const TRowFile Producers{"OrvelProducer.XML",
                         "производители",
                         {{"ID", "ID", vkInteger}, {"NAME", "NAME", vkText, 100}},
                         IntoTable("PRODUCER_ORVEL")};

const TRowFile GoodsInTargetActions{
    "ArticleTargetAction.XML",
    "пакетни промоции",
    {{"ArticleID", "ID", vkInteger}, {"TargetActionID", "TARGETACTION_ID", vkInteger}},
    IntoTable("ARTICLE_ORVEL_TARGETACTION")};

const TRowFile TargetActions{"TargetAction.XML",
                             "таргет акции",
                             {{"ID", "ID", vkInteger},
                              {"Name", "NAME", vkText, 100},
                              {"StartDate", "START_DATE", vkDate},
                              {"EndDate", "END_DATE", vkDate},
                              {"TargetAmount", "TARGET_AMOUNT", vkMoney},
                              {"Priority", "PRIORITY", vkInteger},
                              {"isWebDenied", "IS_WEB_DENIED", vkFlag, 0, false},
                              {"TargetMinQty", "MIN_QTY", vkInteger},
                              {"TargetMaxQty", "MAX_QTY", vkInteger},
                              {"RebateQty", "REBATE_QTY", vkInteger},
                              {"ActionTypeID", "ACTION_TYPE_ID", vkInteger}},
                             IntoTable("ORVEL_TARGETACTION"),
                             [](TRow& Row) {
                                 Row["IS_WEB_DENIED"] = int(Row["IS_WEB_DENIED"].toBool());
                                 return true;
                             }};

const TRowFile TargetActionItems{"TargetActionItem.XML",
                                 "позиции на таргет акции",
                                 {{RowNumber, "ID"},
                                  {"TargetActionID", "TARGETACTION_ID", vkInteger},
                                  {"ProducerID", "PRODUCER_ID", vkInteger},
                                  {"ArticleID", "ARTICLE_ID", vkInteger},
                                  {"MinQuantity", "MIN_QTY", vkInteger},
                                  {"MaxQuantity", "MAX_QTY", vkInteger},
                                  {"DiscountTypeID", "DISCOUNT_TYPE_ID", vkInteger},
                                  {"DiscountPercent", "DISCOUNT_PERCENT", vkMoney},
                                  {"TargetAmount", "TARGET_AMOUNT", vkMoney}},
                                 IntoTable("ORVEL_TARGETACTION_ITEM")};

const TRowFile TargetActionRebates{"TargetActionRabat.XML",
                                   "рабати на таргет акции",
                                   {{RowNumber, "ID"},
                                    {"TargetActionID", "TARGETACTION_ID", vkInteger},
                                    {"ArticleID", "ARTICLE_ID", vkInteger},
                                    {"Quantity", "QTY", vkInteger}},
                                   IntoTable("ORVEL_TARGETACTION_RABAT")};

// Reads lines of an article and its target actions, such as "123=4,5", and answers a row for each pair.
class TPairsOfLines : public TTextRows {
public:
    using TTextRows::TTextRows;

    void Restart() override
    {
        TTextRows::Restart();
        FActions.clear();
    }

    bool Next() override
    {
        if (!FActions.isEmpty())
            FActions.removeFirst();
        for (QStringView Line; FActions.isEmpty();) {
            if (!NextLine(Line))
                return false;
            const qsizetype Middle = Line.indexOf('=');
            FArticle = Line.left(Middle).toString();
            FActions =
                Line.mid(Middle + 1).toString().remove('"').replace(',', ' ').split(' ', Qt::SkipEmptyParts);
        }
        return true;
    }

    QString Text(const char* From) const override
    {
        return qstrcmp(From, "ArticleID") == 0 ? FArticle : FActions.first();
    }

private:
    QString FArticle;
    QStringList FActions;
};

// Gathers the promotions of an article into one: it may have
// separate rows for free sale, for the fund, and for both.
class TPromotions {
public:
    void Add(const TRow& Row)
    {
        TPromotion& Promotion = FByArticle[Row["ArticleID"].toInt()];
        const int Store = Row["DelTypeID"].toInt(); // 0 for both
        auto Next = Row.Values().cbegin() + 2;      // the values of a row follow the order of Values()
        for (int Level = 0; Level < Levels; ++Level) {
            for (int Term = 0; Term < 3; ++Term, ++Next)
                for (const int Wanted : {1, 2})
                    if ((Store == 0 || Store == Wanted) && !Next->isNull())
                        Promotion.Terms[Wanted - 1][Level][Term] = *Next;
            for (QVariant& Part : Promotion.Gifts[Level])
                Part = *Next++;
        }
    }

    void Store()
    {
        TTable First("ACTION_ARTICLE_ORVEL", 1, Levels - 1),
            Last("ACTION_ARTICLE_ORVEL2", Levels, Levels, true);
        for (const auto& [Article, Promotion] : FByArticle)
            for (TTable* Table : {&First, &Last})
                Table->Insert(Article, Promotion);
        FByArticle.clear();
    }

    // The name of a tag: "Quantity", "Quantity2" and so on.
    static const char* NameOf(const char* Name, int Level)
    {
        static std::map<std::pair<std::string, int>, std::string> Names;
        std::string& Full = Names[{Name, Level}];
        if (Full.empty())
            Full = Name + (Level == 1 ? std::string() : std::to_string(Level));
        return Full.c_str();
    }

    static std::vector<TRowValue> Values()
    {
        std::vector<TRowValue> All{{"DelTypeID", "", vkInteger}, {"ArticleID", "", vkInteger}};
        for (int Level = 1; Level <= Levels; ++Level) {
            for (const char* Term : Terms)
                All.push_back({NameOf(Term, Level), "", Term == Terms[1] ? vkNumber : vkInteger});
            All.push_back({NameOf(GiftParts[0], Level), "", vkTrimmed, 100});
            All.push_back({NameOf(GiftParts[1], Level), "", vkInteger}); // only the service sends it
        }
        return All;
    }

private:
    static constexpr int Levels = 5;
    static constexpr const char* Terms[] = {"Quantity", "PercentDisc", "RabatDisc"};
    static constexpr const char* GiftParts[] = {"RabatArticleName", "RabatArticleID"};

    struct TPromotion {
        QVariant Terms[2][Levels][3]; // first for free sale, then for the fund
        QVariant Gifts[Levels][2];
    };

    class TTable {
    public:
        TTable(const QString& Name, int FirstLevel, int LastLevel, bool HasGifts = false)
            : FFirst(FirstLevel), FLast(LastLevel), FHasGifts(HasGifts)
        {
            QStringList Columns{"ID"};
            for (const char* Store : {"", "NZOK_"})
                for (int Level = FFirst; Level <= FLast; ++Level)
                    for (const char* Term : {"QUANTITY", "PERCENT_DISCOUNT", "REBATE_DISCOUNT"})
                        Columns += Store + QString(Term) + QString::number(Level);
            for (int Level = 1; HasGifts && Level <= Levels; ++Level)
                for (const char* Part : {"REBATE_ARTICLE_NAME", "REBATE_ARTICLE_ID"})
                    Columns += Part + QString::number(Level);
            FInsert.emplace(DM->MainTransaction, QString("INSERT INTO %1 (%2) VALUES (:%3)")
                                                     .arg(Name, Columns.join(", "), Columns.join(", :")));
        }

        void Insert(int Article, const TPromotion& Promotion)
        {
            int At = 0;
            FInsert->Bind(At++, Article);
            for (const auto& Store : Promotion.Terms)
                for (int Level = FFirst; Level <= FLast; ++Level)
                    for (const QVariant& Term : Store[Level - 1])
                        FInsert->Bind(At++, Term);
            for (int Level = 0; FHasGifts && Level < Levels; ++Level)
                for (const QVariant& Part : Promotion.Gifts[Level])
                    FInsert->Bind(At++, Part);
            FInsert->Execute();
        }

    private:
        int FFirst, FLast;
        bool FHasGifts;
        std::optional<TStatement> FInsert;
    };

    std::map<int, TPromotion> FByArticle;
};

TCatalogueList PromotionList()
{
    const auto Promotions = std::make_shared<TPromotions>();
    const TRowFile File{"VERMAKASale.XML", "акции", TPromotions::Values(),
                        [Promotions](TRow& Row) { Promotions->Add(Row); },
                        [](TRow& Row) { return Row["ArticleID"].toInt() > 0; }};
    return {File, nullptr, {"ACTION_ARTICLE_ORVEL", "ACTION_ARTICLE_ORVEL2"}, true, [Promotions] {
                Promotions->Store();
            }};
}

} // namespace

TCatalogueLists ReadCatalogue(const TOpenRows& Open)
{
    TCatalogueLists Lists;
    Lists.push_back({Goods, nullptr, {"ARTICLE_ORVEL"}, false});
    Lists.push_back(PromotionList());
    const std::pair<const TRowFile*, const char*> Others[] = {
        {&GoodsInTargetActions, "ARTICLE_ORVEL_TARGETACTION"},
        {&Producers, "PRODUCER_ORVEL"},
        {&TargetActions, "ORVEL_TARGETACTION"},
        {&TargetActionItems, "ORVEL_TARGETACTION_ITEM"},
        {&TargetActionRebates, "ORVEL_TARGETACTION_RABAT"}};
    for (const auto& [File, Table] : Others)
        Lists.push_back({*File, nullptr, {Table}});
    for (TCatalogueList& List : Lists)
        if ((List.Rows = Open(List.File.Name)))
            List.Rows->Style = {.EmptyIsNull = true, .HasWordFlags = true};
    std::erase_if(Lists, [](const TCatalogueList& List) { return !List.Rows; });
    return Lists;
}

TCatalogueLists ReadCatalogueFiles(const QString& Folder, const QString& GoodsFile)
{
    return ReadCatalogue([&](const QString& Name) -> std::unique_ptr<TRowReader> {
        const QString Path = QDir(Folder).filePath(Name);
        if (Name == GoodsInTargetActions.Name)
            return std::make_unique<TPairsOfLines>(Path);
        return std::make_unique<TTaggedRows>(Name == Goods.Name && !GoodsFile.isEmpty() ? GoodsFile : Path);
    });
}

QStringList CatalogueFileNames()
{
    QStringList Names{"VERMAKASale.XML"};
    for (const TRowFile* File : {&Goods, &GoodsInTargetActions, &Producers, &TargetActions,
                                 &TargetActionItems, &TargetActionRebates})
        Names += File->Name;
    return Names;
}
