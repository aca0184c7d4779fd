#include "Tests/Detours/Events.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/core/users/Session.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/deliveries/corrections/DeliveryCorrectionInvoice.h"
#include "Src/deliveries/document/Delivery.h"
#include "Src/main-window/Services.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/special-sales/drugs/DrugSale.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/issues/ProtocolToSale.h"
#include "Src/stock/transfers/StoreTransfer.h"
#include "Tests/Src/nzok-prescriptions/OwnMedicines.h"
#include "Tests/Src/sale/model/OwnGoods.h"

namespace {

constexpr int Supplier = 3;

// Helpers for goods in free sale, and for the fund's.
struct TFreeGoods : TOwnGoodsTest {
    using TOwnGoodsTest::Change, TOwnGoodsTest::Loaded, TOwnGoodsTest::NewArticle, TOwnGoodsTest::NewSale,
        TOwnGoodsTest::Sell;
};
struct TFundGoods : TOwnMedicinesTest {
    using TOwnMedicinesTest::NewMedicine, TOwnMedicinesTest::NewPrescription, TOwnMedicinesTest::Prescribe;
};

int FirstDoctor()
{
    return GetQueryValue("SELECT MIN(ID) FROM DOCTOR WHERE ID > 0").toInt();
}

int ArticleOf(int LotID)
{
    return GetQueryValue("SELECT ARTICLEID FROM DELIVERY_ITEM WHERE ID = :ID", {{"ID", LotID}}).toInt();
}

TDeliveryKind StoreOf(int LotID)
{
    return KindOfStore(GetQueryValue(R"(SELECT D.DEL_TYPE_ID
                                        FROM DELIVERY_ITEM L
                                        JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                                        WHERE L.ID = :ID)",
                                     {{"ID", LotID}})
                           .toInt());
}

} // namespace

TEventfulPharmacy::TEventfulPharmacy()
{
    ConnectServices();
    General.SetIS_TAX_REGISTERED(true);
    General.SetPRESCR_DEF_PRICE_FROM_DELS(false);
    General.SetAutoTransferCustomerID(NewPatron());
    ChangeDatabase({}, [this] {
        WriteEnvVar("AutoTransferCustomerID", General.AutoTransferCustomerID());
        WriteEnvVar("UseAutoTransferQuantitiesInOrders", false);
    });
}

QString TextOf(const QString& Sql, const TParams& Params)
{
    QString Text;
    for (const auto Rows = OpenQuery(Sql, Params); !Rows->IsEof(); Rows->Next()) {
        for (int Column = 0; Column < int(Rows->FieldDefs().size()); ++Column) // their names may be the same
            Text += Rows->Field(Column).AsString() + '|';
        Text += '\n';
    }
    return Text;
}

int NewGoods(const TNewGoods& Goods)
{
    const int ID = Goods.IsOfFund ? TFundGoods::NewMedicine("10.00", "6.00", Goods.UnitsInPack)
                                  : TFreeGoods::NewArticle(Goods.UnitsInPack);
    if (Goods.IsControlled)
        TFreeGoods::Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 1 WHERE ID = :ID", {{"ID", ID}});
    if (!Goods.AgencysCode.isEmpty())
        TFreeGoods::Change("INSERT INTO SESPA_CODE (ARTICLE_ID, SESPA_PLS_DRUG_ID) VALUES (:ID, :CODE)",
                           {{"ID", ID}, {"CODE", Goods.AgencysCode}});
    return ID;
}

int PackUnits(int ArticleID)
{
    return GetQueryValue("SELECT FACTOR FROM MEASURE WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'",
                         {{"ID", ArticleID}})
        .toInt();
}

void ChangePacks(int ArticleID, int UnitsInPack)
{
    ChangeDatabase({}, [&] {
        const TParams Factors{
            {"ARTICLE_ID", ArticleID}, {"OLD_FACTOR", PackUnits(ArticleID)}, {"NEW_FACTOR", UnitsInPack}};
        Check(ExecStoredProc("SP_CHANGE_ATOMIC_FACTOR", Factors).value("ARES") == "T", "Not whole");
        ExecSQL("UPDATE MEASURE SET FACTOR = :UNITS WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'",
                {{"UNITS", UnitsInPack}, {"ID", ArticleID}});
    });
}

int Receive(int ArticleID, const TReceived& Goods)
{
    TDelivery Delivery(Goods.Store);
    Delivery.SetSUPPLIER_ID(Supplier);
    Delivery.SetIS_TAXED(true);
    Delivery.SetPAYMENT_DATE(N18Date().addDays(30));
    TArticle Article;
    Article.Load(ArticleID);
    TDeliveryItem& Line = Delivery.AddItem(Article, Goods.Packs * PackUnits(ArticleID));
    Line.PARCEL_NO = Goods.Batch;
    Line.EXPIRY_DATE = N18Date().addYears(2);
    Line.VAT = 20;
    Line.SUPPLIER_UNIT_PRICE = Goods.BuyPrice / 1.2;
    Line.BUY_PRICE = Goods.BuyPrice;
    Line.SALE_PRICE = Goods.SalePrice;
    Delivery.Save();
    return Delivery.Items.back().ID;
}

int Stocked(const TNewGoods& Goods, const TReceived& Received)
{
    const int ID = NewGoods(Goods);
    Receive(ID, Received);
    return ID;
}

void CorrectLot(int LotID, const TCorrected& By)
{
    TDeliveryItem Lot;
    Lot.Load(LotID);
    TDeliveryCorrectionInvoice Invoice(StoreOf(LotID) == dkNZOK ? dkNZOK : dkFreeSale);
    Invoice.LoadByDocumentNo(GetQueryValue("SELECT COALESCE(MAX(DOCUMENT_NO), 0) + 1 FROM INV_COR").toInt());
    Invoice.SetDELIVERY_ID(Lot.DELIVERY_ID);
    Invoice.LoadLots();
    Invoice.Lots[0].CORRECTED_QUANTITY = By.Packs * Lot.Factor();
    Invoice.Lots[0].DELTA_PRICE = By.Price;
    Invoice.Save();
}

void EditLot(int LotID, const std::function<void(TDeliveryItem&)>& Edit)
{
    TDeliveryItem Lot;
    Lot.Load(LotID);
    TDelivery Header, Delivery(StoreOf(LotID));
    Header.LoadByID(Lot.DELIVERY_ID);
    Delivery.LoadByDocumentNo(Header.DOCUMENT_NO());
    TDeliveryItem& Line = *std::ranges::find(Delivery.Items, LotID, &TDeliveryItem::ID);
    Edit(Line);
    Line.IsModified = true;
    Delivery.ItemsChanged = true;
    Delivery.Save();
}

int MoveLot(int LotID, int Packs, TDeliveryKind To, int ArticleID)
{
    const int Own = ArticleOf(LotID), Units = PackUnits(Own);
    TStoreTransfer Transfer;
    Transfer.IsNZOKLinkedArticlesTransfer = ArticleID > 0;
    Transfer.TransferQuantity(GetCurrentUserID(), StoreOf(LotID), To, {LotID, Own, Units}, Packs * Units,
                              ArticleID);
    return Transfer.GetDestDelItemID(LotID);
}

int NewPatron(const QString& EGN)
{
    TCustomer Customer;
    Customer.SetName(EGN.isEmpty() ? "Иван Примеров" : "Пациент Без История");
    if (!EGN.isEmpty()) {
        Customer.SetPatientEGN(EGN);
        Customer.SetBookLetNo("1234567");
    }
    Customer.Insert();
    return Customer.ID();
}

int Sell(int ArticleID, const QString& Quantity, const TBuyer& Buyer)
{
    const auto Sale = TFreeGoods::NewSale();
    Sale->Customer.Load(Buyer.CustomerID);
    if (Buyer.IsVeteran) {
        Sale->Doctor.Load(FirstDoctor());
        Sale->SetIsVeteranSale(true);
        Sale->SetPrescriptionNo(900);
    }
    TFreeGoods::Sell(*Sale, ArticleID, Quantity);
    if (Buyer.IsVeteran)
        Sale->SetDiscount(100);
    if (Buyer.PaysOn.isValid())
        Sale->SetPaymentDate(Buyer.PaysOn);
    Sale->SetPaymentType(Buyer.PaymentType);
    Sale->Save();
    return Sale->ID();
}

int SellOnForm(int ArticleID, int Packs, int CustomerID)
{
    TDrugSale Sale;
    Sale.Customer.Load(CustomerID);
    Sale.Doctor.Load(FirstDoctor());
    Sale.SetFormNo("77");
    Sale.AssignNextSaleDocNo();
    Sale.Item(0).SetArticle(ArticleID);
    Sale.Item(0).ChangeQuantity(Packs * PackUnits(ArticleID));
    SaveSaleDocument(Sale);
    return Sale.ID();
}

int SellFromProtocol(int LotID, int Packs, int CustomerID)
{
    const int ArticleID = ArticleOf(LotID);
    TIzpisvane Protocol(ikProtocol, false);
    Protocol.PrepareNew("проба");
    Protocol.CustomerID = CustomerID;
    TIzpisvaneArticle& Line = Protocol.ArticleFor(ArticleID);
    Line.Items = Protocol.OfferedLots(Line);
    const auto Lot = std::ranges::find(Line.Items, LotID, &TIzpisvaneArticleItem::DeliveryItemID);
    Check(Lot != Line.Items.end(), "Not offered");
    Lot->GivenQuantity = Packs * PackUnits(ArticleID);
    Protocol.Save();
    int SaleID = -1;
    TransformProtocolToSale(
        Protocol, [&](int) { return SaleID = Sell(ArticleID, QString::number(Packs), {CustomerID}); });
    return SaleID;
}

int Prescribe(int ArticleID, int Units, int PatientID)
{
    const auto Prescription = TFundGoods::NewPrescription();
    Prescription->Customer.Load(qMax(0, PatientID));
    if (PatientID < 0)
        Prescription->Doctor.Load(0);
    Prescription->UpdatePatientBookletID();
    TFundGoods::Prescribe(*Prescription, ArticleID, Units);
    Prescription->Save();
    return Prescription->ID();
}

void ConfirmPrescription(int SaleID, int PatientID)
{
    TPrescription Prescription;
    Prescription.Load(SaleID);
    Prescription.Customer.Load(PatientID);
    Prescription.Doctor.Load(FirstDoctor());
    Prescription.UpdatePatientBookletID();
    Prescription.SetModified(true);
    Prescription.Save();
}

void TakeBack(int SaleID, int Packs)
{
    TSaleCorrection Note;
    Note.PrepareForSale(SaleID);
    Check(Note.Items.Count() > 0, "All is back");
    if (Packs == AllPacks)
        Note.StornoAll();
    else
        Note.Items[0].SetDeltaQuantity(-Packs * Note.Items[0].Line.Article.AtomicMeasureFactor());
    Note.Save();
}

void VoidSale(int SaleID)
{
    if (GetQueryValue("SELECT SALE_TYPE_ID FROM SALE WHERE ID = :ID", {{"ID", SaleID}}) == 2) {
        TPrescription Prescription;
        Prescription.Load(SaleID);
        CancelSaleDocument(Prescription);
    } else
        CancelSaleDocument(*TFreeGoods::Loaded(SaleID));
}

void InvoiceSale(int SaleID)
{
    SaveSaleInvoice(*TFreeGoods::Loaded(SaleID));
}

void Pay(int SaleID, Currency Amount)
{
    TFreeGoods::Change(R"(INSERT INTO SALE_PAYMENT (ID, SALE_ID, PAYMENT_DATE, AMOUNT)
                          VALUES (NEXT VALUE FOR SALE_PAYMENT_ID, :ID, CURRENT_DATE, :AMOUNT))",
                       {{"ID", SaleID}, {"AMOUNT", Amount}});
}
