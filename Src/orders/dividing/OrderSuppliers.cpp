#include "Src/orders/dividing/OrderSuppliers.h"

#include "Library/texts/Splitting.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>

namespace {

QString SuppliersFile()
{
    return QDir(TAppOptions::ProgramFolder()).filePath("OrdSuppliers.cfg");
}

QString FlagOf(bool Is)
{
    return Is ? "1" : "0";
}

QString Quoted(QString Name)
{
    return Name.contains(';') || Name.contains('"') ? '"' + Name.replace('"', "\"\"") + '"' : Name;
}

// Reads a line of the list. Older lists lack the fields 6 to 10.
std::optional<TOrderSupplier> ReadSupplier(const QString& Line)
{
    const QStringList Fields = SplitQuotedTextToList(Line, ";");
    bool IsNumber = false;
    const int ID = Fields.value(0).toInt(&IsNumber);
    if (!IsNumber || ID < 1 || Fields.size() < 4) // 0 stands for no supplier
        return {};
    const auto Is = [&](int At) { return Fields.value(At) == "1"; };
    TOrderSupplier Supplier = NewOrderSupplier(ID);
    Supplier.Name = Fields[1];
    Supplier.MayBeDearer = Fields[2].toDouble();
    Supplier.TakesEDI = Is(4);
    Supplier.TakesSheets = Is(5);
    Supplier.Rebate = Fields.value(6).toDouble();
    Supplier.FundRebate = Fields.value(7).toDouble();
    Supplier.LearnsCodes = Is(8);
    Supplier.HasService = Is(9);
    Supplier.MayBeDearerBy = Currency(Fields.value(10).toDouble());
    return Supplier;
}

void BeginList()
{
    TOrderSuppliers Distributor;
    if (const int ID = GetDistributorSupplierID(); ID > 0)
        Distributor.push_back(NewOrderSupplier(ID));
    try {
        if (!QFile::exists(SuppliersFile())) // another program may have begun it meanwhile
            WriteOrderSuppliers(Distributor);
    } catch (const EError&) {
        ShowError("Грешка при създаване на настройки за ценови листи по подразбиране!");
    }
}

} // namespace

const TOrderSupplier* FindSupplier(const TOrderSuppliers& Suppliers, int ID)
{
    const auto Found = std::ranges::find(Suppliers, ID, &TOrderSupplier::ID);
    return Found == Suppliers.end() ? nullptr : &*Found;
}

TOrderSupplier NewOrderSupplier(int ID)
{
    const auto Row = OpenQuery(R"(SELECT S.NAME, S.STICKER, S.DISCOUNT_METHOD, A.GLN
                                  FROM SUPPLIER S
                                  LEFT JOIN SUPPLIER_ADD A ON A.ID = S.ID
                                  WHERE S.ID = :ID)",
                               {{"ID", ID}});
    TOrderSupplier Supplier;
    Supplier.ID = ID;
    if (Row->IsEmpty())
        return Supplier;
    Supplier.Name = (*Row)["NAME"].AsString();
    Supplier.GLN = (*Row)["GLN"].AsString();
    Supplier.IsDistributor =
        (*Row)["STICKER"].AsString().compare(DistributorSticker, Qt::CaseInsensitive) == 0;
    Supplier.MultipliesRebate = TDiscountMethod((*Row)["DISCOUNT_METHOD"].AsInteger()) == dmMathematical;
    return Supplier;
}

TOrderSuppliers ReadOrderSuppliers()
{
    if (!QFile::exists(SuppliersFile()))
        BeginList();
    TOrderSuppliers Suppliers;
    if (QFile::exists(SuppliersFile()))
        for (const QString& Line : FromWin1251(ReadFile(SuppliersFile())).split('\n'))
            if (const auto Supplier = ReadSupplier(Line.trimmed()))
                if (!FindSupplier(Suppliers, Supplier->ID))
                    Suppliers.push_back(*Supplier);
    PutDistributorFirst(Suppliers);
    return Suppliers;
}

void WriteOrderSuppliers(const TOrderSuppliers& Suppliers)
{
    const auto Number = [](double Value) { return QString::number(Value, 'g', 10); };
    QString Text;
    for (const TOrderSupplier& Each : Suppliers)
        Text += QStringList{QString::number(Each.ID),     Quoted(Each.Name),
                            Number(Each.MayBeDearer),     FlagOf(Each.IsDistributor),
                            FlagOf(Each.TakesEDI),        FlagOf(Each.TakesSheets),
                            Number(Each.Rebate),          Number(Each.FundRebate),
                            FlagOf(Each.LearnsCodes),     FlagOf(Each.HasService),
                            Each.MayBeDearerBy.ToString()}
                    .join(';') +
                "\r\n";
    WriteFile(SuppliersFile(), [&](QIODevice& File) { WriteAll(File, ToWin1251(Text)); });
}

// Exchanges the places of the distributor and the first supplier.
void PutDistributorFirst(TOrderSuppliers& Suppliers)
{
    const auto Distributor = std::ranges::find(Suppliers, true, &TOrderSupplier::IsDistributor);
    if (Distributor != Suppliers.end() && !AppOptions->AllowInnerSupplierReordering())
        std::swap(Suppliers.front(), *Distributor);
}

void StoreGLNs(const TOrderSuppliers& Suppliers, const TOrderSuppliers& Before)
{
    ChangeDatabase({}, [&] {
        for (const TOrderSupplier& Each : Suppliers) {
            const TOrderSupplier* Known = FindSupplier(Before, Each.ID);
            if (Known && Known->GLN == Each.GLN)
                continue;
            ExecSQL("UPDATE OR INSERT INTO SUPPLIER_ADD (ID, GLN) VALUES (:ID, :GLN)",
                    {{"ID", Each.ID}, {"GLN", Each.GLN}});
        }
    });
}

bool IsValidGLN(const QString& Number)
{
    const QString Digits = Number.trimmed();
    int Sum = 0;
    for (int At = 0; At < Digits.size(); ++At) {
        if (Digits[At] < '0' || Digits[At] > '9')
            return false;
        Sum += Digits[At].digitValue() * (At % 2 == 0 ? 1 : 3);
    }
    return Digits.size() == 13 && Sum % 10 == 0;
}

QDateTime PriceListDate(const TOrderSupplier& Supplier)
{
    const QDateTime Date =
        Supplier.IsDistributor
            ? GeneralOptions->LastArticleOrvelUpdateDate()
            : GetQueryValue("SELECT LAST_PRICELIST_UPDATE FROM SUPPLIER_PRICELIST_FORMATS WHERE ID = :ID",
                            {{"ID", Supplier.ID}})
                  .toDateTime();
    const QDateTime NoneBefore(QDate(2013, 3, 3), QTime(3, 3, 3, 3)); // any earlier time stands for never
    return Date >= NoneBefore ? Date : QDateTime();
}
