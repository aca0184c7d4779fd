#include "Src/partners/shared-list/SharedLists.h"

#include "Library/exchange/ServiceClient.h"
#include "Library/exchange/XMLText.h"
#include "Library/exchange/XMLValues.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/LongWork.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/partners/shared-list/SharedListService.h"

#include <QRegularExpression>
#include <QVarLengthArray>

namespace {

// One entry of a list. Its values are found once, since a first download has tens of thousands of them.
class TListEntry {
public:
    explicit TListEntry(QStringView Element)
    {
        while (!Element.isEmpty()) {
            const qsizetype Open = Element.indexOf('<'), End = Element.indexOf('>', Open);
            if (Open < 0 || End < 0)
                return;
            const QStringView Tag = Element.sliced(Open + 1, End - Open - 1);
            const qsizetype Close = Element.indexOf(QString("</").append(Tag).append('>'), End);
            if (Close >= 0)
                FValues.append({Tag, Element.sliced(End + 1, Close - End - 1)});
            Element = Element.sliced(Close < 0 ? End + 1 : Close + Tag.size() + 3);
        }
    }

    QString Text(const char* Tag, int Length = 255) const { return Plain(Find(Tag), Length); }
    int Number(const char* Tag) const { return OrNone(WholeIn, Find(Tag).toString()).value_or(0); }
    bool Is(const char* Tag) const { return Find(Tag).trimmed() == u"1"; }

    // <key name="Barcode1" data="..."/>
    QString Key(const QString& Name, int Length) const
    {
        QStringList Names, Values;
        for (const QStringView Element : Find("keys").split(u"<key", Qt::SkipEmptyParts)) {
            ParseXMLAttributes(Element, Names, Values);
            if (Values.value(Names.indexOf("name")).compare(Name, Qt::CaseInsensitive) == 0)
                return Plain(Values.value(Names.indexOf("data")), Length);
        }
        return {};
    }

private:
    static QString Plain(QStringView Text, int Length)
    {
        const QString Whole = Text.trimmed().toString();
        return (Whole.contains('&') ? XMLUnescape(Whole) : Whole).left(Length);
    }

    QStringView Find(const char* Tag) const
    {
        for (const auto& [Name, Value] : FValues)
            if (Name.compare(QLatin1String(Tag), Qt::CaseInsensitive) == 0)
                return Value;
        return {};
    }

    QVarLengthArray<std::pair<QStringView, QStringView>, 16> FValues;
};

using TValues = QList<std::pair<const char*, QVariant>>;
using TStore = std::function<void(const TListEntry&)>;

// Stores rows with one prepared statement: a row that is
// found by its keys is changed, any other gets the next ID.
class TMerge {
public:
    TMerge(const QString& Table, const QStringList& Keys, const QStringList& Columns)
        : FStatement(DM->MainTransaction, Sql(Table, Keys, Columns))
    {}

    void Store(const TValues& Row) // each row has the same order
    {
        if (FPlaces.isEmpty())
            for (const QString& Parameter : FStatement.ParameterNames()) // a key is named twice
                FPlaces += int(std::ranges::find(Row, Parameter, &TValues::value_type::first) - Row.begin());
        for (int At = 0; At < FPlaces.size(); ++At)
            FStatement.Bind(At, Row[FPlaces[At]].second);
        FStatement.Execute();
    }

private:
    static QString Sql(const QString& Table, const QStringList& Keys, const QStringList& Columns)
    {
        if (Keys == QStringList{"ID"})
            return QString("UPDATE OR INSERT INTO %1 (ID, %2) VALUES (:ID, :%3)")
                .arg(Table, Columns.join(", "), Columns.join(", :"));
        QStringList Same;
        for (const QString& Key : Keys)
            Same += Key + " = :" + Key;
        return QString(R"(UPDATE OR INSERT INTO %1 (ID, %2)
                          VALUES (COALESCE((SELECT ID FROM %1 WHERE %3), NEXT VALUE FOR %1_ID), :%4)
                          MATCHING (%5))")
            .arg(Table, Columns.join(", "), Same.join(" AND "), Columns.join(", :"), Keys.join(", "));
    }

    TStatement FStatement;
    QList<int> FPlaces; // for each parameter, the place of its value in a row
};

TStore IntoProducts()
{
    const auto Rows = std::make_shared<TMerge>(
        "UPL_PRODUCT", QStringList{"UPC"},
        QStringList{"UPC", "NAME", "MANUFACTURER_ID", "BARCODE1", "BARCODE2", "NHIF_CODE", "SHORT_NAME",
                    "UNIT", "FORM", "QUANTITY_IN_PACKAGE", "IS_COLD_CHAIN", "IS_ACTIVE"});
    return [Rows](const TListEntry& Product) {
        const QString UPC = Product.Text("upc", 50);
        if (UPC.isEmpty())
            return;
        try {
            Rows->Store({{"UPC", UPC},
                         {"NAME", Product.Text("name")},
                         {"MANUFACTURER_ID", Product.Number("manufacturer_id")},
                         {"BARCODE1", Product.Key("Barcode1", 20)},
                         {"BARCODE2", Product.Key("Barcode2", 20)},
                         {"NHIF_CODE", Product.Key("NHIFCode", 10)},
                         {"SHORT_NAME", Product.Text("short_name")},
                         {"UNIT", Product.Text("unit", 100)},
                         {"FORM", Product.Text("form", 100)},
                         {"QUANTITY_IN_PACKAGE", Product.Number("qty_in_package")},
                         {"IS_COLD_CHAIN", Product.Is("is_cold_chain")},
                         {"IS_ACTIVE", Product.Is("is_active")}});
        } catch (const EError& Error) {
            throw EError("Продукт с UPC-код: " + UPC + "\r\n" + Error.Message());
        }
    };
}

TStore IntoManufacturers()
{
    const auto Rows = std::make_shared<TMerge>("UPL_MANUFACTURER", QStringList{"ID"},
                                               QStringList{"NAME", "SHORT_NAME", "IS_ACTIVE"});
    return [Rows](const TListEntry& Maker) {
        Rows->Store({{"ID", Maker.Number("id")},
                     {"NAME", Maker.Text("name")},
                     {"SHORT_NAME", Maker.Text("short_name")},
                     {"IS_ACTIVE", Maker.Is("is_active")}});
    };
}

TStore IntoSuppliers()
{
    const auto Rows =
        std::make_shared<TMerge>("UPL_SUPPLIER", QStringList{"ID"}, QStringList{"NAME", "EIK", "IS_ACTIVE"});
    return [Rows](const TListEntry& Supplier) {
        Rows->Store({{"ID", Supplier.Number("id")},
                     {"NAME", Supplier.Text("name")},
                     {"EIK", Supplier.Key("EIK", 30)},
                     {"IS_ACTIVE", Supplier.Is("is_active")}});
    };
}

TStore IntoMappings()
{
    const auto Rows = std::make_shared<TMerge>("UPL_MAPPING", QStringList{"UPC", "UPL_SUPPLIER_ID"},
                                               QStringList{"UPC", "UPL_SUPPLIER_ID", "UPL_SUPPLIER_CODE"});
    return [Rows](const TListEntry& Mapping) {
        const TValues Key{{"UPC", Mapping.Text("upc", 50)},
                          {"UPL_SUPPLIER_ID", Mapping.Number("supplier_id")}};
        if (Mapping.Is("is_active"))
            Rows->Store(Key + TValues{{"UPL_SUPPLIER_CODE", Mapping.Text("supplier_key", 50)}});
        else
            ExecSQL("DELETE FROM UPL_MAPPING WHERE UPC = :UPC AND UPL_SUPPLIER_ID = :SUPPLIER",
                    {{"UPC", Key[0].second}, {"SUPPLIER", Key[1].second}});
    };
}

// Gives articles the new code of their product.
TStore ChangeCodes()
{
    return [](const TListEntry& Change) {
        const QString Old = Change.Text("prev_upc", 50), New = Change.Text("new_upc", 50);
        if (Old.isEmpty())
            return;
        ExecSQL("UPDATE ARTICLE_INFO SET UPC = :NEW WHERE UPC = :OLD",
                {{"NEW", New.isEmpty() ? QVariant() : New}, {"OLD", Old}});
        ExecSQL("DELETE FROM UPL_PRODUCT WHERE UPC = :OLD", {{"OLD", Old}});
    };
}

struct TSharedList {
    const char* Path;
    const char* Name;
    const char* EntryName;
    const char* VersionKey;
    const char* Progress;
    const char* Refusal;
    TStore (*Begin)();
};

const TSharedList SharedLists[] = {
    {"getProducts", "products", "product", "UPLProductsVersion", "Актуализиране на UPL-продукти ...",
     "Грешка при актуализиране на данни за UPL-продукти :", IntoProducts},
    {"getManufacturers", "manufacturers", "manufacturer", "UPLManufacturersVersion",
     "Актуализиране на UPL-производители ...", "Грешка при актуализиране на данни за UPL-производители",
     IntoManufacturers},
    {"getSuppliers", "suppliers", "supplier", "UPLSuppliersVersion", "Актуализиране на UPL-доставчик ...",
     "Грешка при актуализиране на данни за UPL-доставчици", IntoSuppliers},
    {"getMappings", "mappings", "mapping", "UPLMappingsVersion", "Актуализиране на UPL-връзки ...",
     "Грешка при актуализиране на данни за UPL-връзки", IntoMappings},
    {"getCodeChanges", "code_changes", "code_change", "UPLUPCChangesVersion",
     "Актуализиране на промени на кодове ...", "Грешка при актуализиране на данни за промени на кодове",
     ChangeCodes},
};

struct TNews {
    QString Version;
    QStringView Entries; // the part of the answer that holds them
};

// Raises for an answer that was cut off, which would look like a short list.
TNews ReadNews(const TSharedList& List, const QString& Answer)
{
    QString Reason;
    if (!CheckWSResponseText(Answer, Reason))
        throw EError(QString(List.Refusal) + "\r\n" + RefusalInWords(Reason));
    static const QRegularExpression Version(R"(<response\s[^>]*\bversion\s*=\s*"\s*([^"]*?)\s*")",
                                            QRegularExpression::CaseInsensitiveOption);
    const QString Opening = XMLOpenTag(List.Name);
    const qsizetype From = Answer.indexOf(Opening, 0, Qt::CaseInsensitive) + Opening.size();
    const qsizetype To = Answer.lastIndexOf(XMLCloseTag(List.Name), -1, Qt::CaseInsensitive);
    const QString Known = Version.match(Answer).captured(1);
    const bool HasList = From >= Opening.size();
    if (!Known.isEmpty() && !HasList && To < 0 && Answer.contains("</response>", Qt::CaseInsensitive))
        return {Known, {}}; // nothing new: <products/>
    if (Known.isEmpty() || !HasList || To < From)
        throw EError(QString(List.Refusal) + "\r\nОтговорът на услугата е непълен. Опитайте отново.");
    return {Known, QStringView(Answer).sliced(From, To - From)};
}

} // namespace

void UpdateSharedList(ESharedList Which)
{
    const TSharedList& List = SharedLists[int(Which)];
    const QString Answer = AskForSharedList(List.Path, ReadEnvVar(List.VersionKey, "").toString());
    const TNews News = ReadNews(List, Answer);
    const bool TouchesArticles = Which == ESharedList::CodeChanges;
    ChangeDatabase(List.Progress, TouchesArticles ? std::vector{lkArticles} : std::vector<TLock>(),
                   [&](const TProgress& Progress) {
                       const TStore Store = List.Begin();
                       ForEachXMLElement(News.Entries, List.EntryName, [&](QStringView Element) {
                           Progress(Element.data() - News.Entries.data(), News.Entries.size());
                           Store(TListEntry(Element));
                       });
                       WriteEnvVar(List.VersionKey, News.Version);
                   });
}

void LinkSharedProduct(int ArticleID, const QString& UPC)
{
    ChangeDatabase({lkArticles}, [&] {
        ExecStoredProc("SP_UPL_REG_UPC",
                       {{"ARTICLE_ID", ArticleID}, {"UPC", UPC.isEmpty() ? QVariant() : UPC}});
    });
}
