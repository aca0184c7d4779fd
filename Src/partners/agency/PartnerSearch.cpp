#include "Src/partners/agency/PartnerSearch.h"

#include "Library/dialogs/DVDialog.h"
#include "Library/exchange/XMLNodes.h"
#include "Platform/data/MemTable.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/suppliers/SespaSupplierInfo.h"
#include "Src/partners/agency/AgencyMessages.h"
#include "Src/shared-ui/choosing/PickForm.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/WS/gateway/DrugAgencyCalls.h"

namespace {

class TSespaNomenclatureSearchFilters : public TDVDialog {
public:
    PARAMETER(QString, NameFilter, "Име :");
    PARAMETER(QString, EikFilter, "ЕИК :");

    TSespaNomenclatureSearchFilters(const QString& Name, const QString& Eik) : TDVDialog("Търсене ном. СЕСПА")
    {
        EikFilter = Eik;
        if (Eik.isEmpty())
            NameFilter = LongestWord(Name);
    }

protected:
    void CheckForm() override
    {
        const QString Name = NameFilter.Entered().trimmed(), Eik = EikFilter.Entered().trimmed();
        if (Name.isEmpty() && Eik.isEmpty())
            throw EError("Необходимо е да укажете поне един критерий за търсене!");
        for (const QString& Text : {Name, Eik})
            if (!Text.isEmpty() && Text.size() < 3)
                throw EError("Минималната дължина на текста в полето за търсене е 3 символа!");
    }

private:
    static QString LongestWord(const QString& Name)
    {
        QString Longest;
        for (const QString& Word : Name.split(' ', Qt::SkipEmptyParts))
            if (Word.size() > Longest.size())
                Longest = Word;
        return Longest;
    }
};

// An agency's list: its element and that of an item, and how
// it calls name, address, number, licence and post code.
struct TSespaPartners {
    TIALNomenclature Which;
    QString Key, List, Item;
    QStringList Attributes;
};

const TSespaPartners Wholesalers{inWholesalers,
                                 "SespaWholesalers",
                                 "ial_wholesalers_list",
                                 "ial_wholesaler",
                                 {"wholesaler_name", "warehouse_address", "eik", "permit_no", "postcode"}};
const TSespaPartners Recipients{inRecipients,
                                "SespaRecipients",
                                "ial_recipients_list",
                                "ial_recipient",
                                {"description", "address", "eik", "ial_permit_no", "postcode"}};

class TSespaPartnersForm : public TPickForm {
public:
    explicit TSespaPartnersForm(const TSespaPartners& Partners)
        : TPickForm("Търсене в номенклатури СЕСПА", Partners.Key,
                    {{"NAME", "Име", 40},
                     {"ADDRESS", "Адрес", 40},
                     {"EIK", "ЕИК", 14},
                     {"LICENCE", "Лиценз", 16},
                     {"POST_CODE", "Пощ. код", 10}},
                    nullptr)
    {
        FRows.Open();
    }

    // The values of the partner whom the user has chosen; empty when he gives up.
    QVariantList Choose(const TXMLNode* List, const TSespaPartners& Partners)
    {
        if (List)
            for (const TXMLNode& Node : List->ChildNodes()) {
                if (Node.Name() != Partners.Item)
                    continue;
                QVariantList Values;
                for (const QString& Attribute : Partners.Attributes)
                    Values << XMLGetAttributeText(Attribute, &Node).trimmed();
                FRows.AppendRow(Values);
            }
        FRows.First();
        PickFrom(FRows);
        if (ShowModal() != mrOk || FRows.IsEmpty())
            return {};
        return FRows.Current().Values();
    }

private:
    TMemTable FRows{{{"NAME", TFieldType::String, 100},
                     {"ADDRESS", TFieldType::String, 200},
                     {"EIK", TFieldType::String, 13},
                     {"LICENCE", TFieldType::String, 20},
                     {"POST_CODE", TFieldType::String, 10}}};
};

// Name, address, number, licence and post code of the partner that the user has chosen; empty for none.
QStringList SearchSespaPartners(const TSespaPartners& Partners, const QString& Name, const QString& Eik)
{
    TSespaNomenclatureSearchFilters Filters(Name, Eik);
    if (!Filters.Execute())
        return {};
    QStringList Lines;
    for (const auto& [Field, Value] :
         {std::pair(Partners.Attributes[0], Filters.NameFilter()), {QString("eik"), Filters.EikFilter()}})
        if (!Value.trimmed().isEmpty())
            Lines << Field + '\t' + QString(Value).remove('\t').trimmed();
    TXMLDocument Reply;
    {
        const TProgressMessage Progress("Търсене в номенклатури СЕСПА ...");
        Reply = GetIALNomenclatureList(Partners.Which, NewSespaFilterDocument(Lines));
    }
    QStringList Chosen;
    for (const QVariant& Value :
         TSespaPartnersForm(Partners).Choose(XMLFindChildNode(Partners.List, Reply.Root()), Partners))
        Chosen << Value.toString();
    return Chosen;
}

QString KnownOr(const QString& New, const QString& Old)
{
    return New.isEmpty() ? Old : New;
}

} // namespace

void SearchSespaWholesalers(TSespaSupplierInfo& Info)
{
    const QStringList Found = SearchSespaPartners(Wholesalers, Info.WholesalerName(), Info.EIK());
    if (Found.isEmpty())
        return;
    Info.SetWholesalerName(KnownOr(Found[0], Info.WholesalerName()));
    Info.SetWarehouseAddress(KnownOr(Found[1], Info.WarehouseAddress()));
    Info.SetEIK(KnownOr(Found[2], Info.EIK()));
    Info.SetLicence(KnownOr(Found[3], Info.Licence()));
    Info.SetPostCode(KnownOr(Found[4], Info.PostCode()));
}

bool SearchSespaRecipients(TCustomer& Customer)
{
    const QStringList Found = SearchSespaPartners(Recipients, Customer.Name(), Customer.Bulstat());
    if (Found.isEmpty())
        return false;
    Customer.SetBulstat(KnownOr(Found[2], Customer.Bulstat()));
    Customer.SetRecipientPassportNo(KnownOr(Found[3], Customer.RecipientPassportNo()));
    Customer.SetSespaPostCode(KnownOr(Found[4], Customer.SespaPostCode()));
    return true;
}
