#include "Src/core/SalesTotalInfo.h"

#include "Src/core/database/DatabaseRoutines.h"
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

void TSalesTotalInfo::AddSaleAmount(int CustomerID, bool IsPrescription, bool IsDrugSale, Currency Amount)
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
    if (OneCustomer)
        TimerLastSalesTotalInfo.start();
}

void TSalesTotalInfo::Clear()
{
    FCustomerID = -1;
    FCustomerName.clear();
    ClearAll();
}

void TSalesTotalInfo::ClearAll()
{
    FPrescription = FDrugSale = 0;
    ClearDirect();
}

void TSalesTotalInfo::Set(Currency& Part, Currency Value)
{
    Part = Value;
    emit Changed();
}
