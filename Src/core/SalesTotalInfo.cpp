#include "Src/core/SalesTotalInfo.h"

#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/workstation/AppOptions.h"

TSalesTotalInfo* SalesTotalInfo = nullptr;

TSalesTotalInfo::TSalesTotalInfo(QObject* Owner) : QObject(Owner)
{
    SalesTotalInfo = this;
    TimerLastSalesTotalInfo.setSingleShot(true);
    TimerLastSalesTotalInfo.setInterval(180000);
    connect(&TimerLastSalesTotalInfo, &QTimer::timeout, this, &TSalesTotalInfo::Clear);
}

TSalesTotalInfo::~TSalesTotalInfo()
{
    SalesTotalInfo = nullptr;
}

void TSalesTotalInfo::AddSaleAmount(int CustomerID, bool IsPrescription, bool IsDrugSale, Currency Amount,
                                    int SaleID)
{
    TimerLastSalesTotalInfo.stop();
    const bool OneCustomer = AppOptions->AdvancedOptions()->ClearTotalSaleValueOnClientChange();
    if (OneCustomer && CustomerID != FCustomerID) {
        Clear();
        FCustomerID = CustomerID;
        FCustomerName = GetCustomerName(CustomerID);
    }
    Currency& Part = IsPrescription ? FPrescription : IsDrugSale ? FDrugSale : FDirect;
    Set(Part, Part + Amount);
    if (SaleID >= 0)
        FSales.insert(SaleID, {&Part, Amount});
    if (OneCustomer)
        TimerLastSalesTotalInfo.start();
}

void TSalesTotalInfo::TakeOff(int SaleID, std::optional<Currency> Amount)
{
    const auto Added = FSales.find(SaleID);
    if (Added == FSales.end())
        return;
    const Currency Back = std::min(Amount.value_or(Added->Amount), Added->Amount);
    Added->Amount -= Back;
    Set(*Added->Part, *Added->Part - Back);
}

void TSalesTotalInfo::Clear()
{
    FCustomerID = -1;
    FCustomerName.clear();
    ClearAll();
}

void TSalesTotalInfo::ClearAll()
{
    FSales.clear();
    FPrescription = FDrugSale = 0;
    Set(FDirect, 0);
}

void TSalesTotalInfo::Set(Currency& Part, Currency Value)
{
    Part = Value;
    emit Changed();
}
