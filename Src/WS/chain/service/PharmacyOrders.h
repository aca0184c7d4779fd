#pragma once

#include "Src/WS/chain/service/ChainService.h"

// Orders between the chain's pharmacies and its central store. Each call waits in front of the user and
// raises what went wrong. Lists answer the service's own elements: a window takes its columns from them.

struct TWSPharmacyOrder {
    struct TItem {
        int ArticleID = -1;
        int Quantity = 0;
    };

    QString Remark = {};
    int DelTypeID = -1;
    int UserID = -1;
    QString UserName = {};
    QList<TItem> Items = {};
};

struct TSentPharmacyOrder {
    int OrderID; // at the store; -1 when it names none
    Currency TotalAmount;
};
TSentPharmacyOrder SendPharmacyOrder(const TWSPharmacyOrder& Order, int StorePharmID);

// A pharmacy's order as the store sees it.
struct TCentralStorePharmacyOrder : TWSPharmacyOrder {
    int OrderID = -1;
    QDateTime OrderDate = {};
    int OrderStatusID = -1;
    QString OrderStatus = {};
    int ClientPharmID = -1;
    QString ClientPharmName = {};
    QDateTime ProcessingDate = {};
    Currency TotalAmount = {};
    int StorePharmID = -1;
    QString StorePharmName = {};
};
constexpr int ServedPharmacyOrder = 2; // its status
TCentralStorePharmacyOrder GetPharmacyOrderDetails(int OrderID);

// The orders of a period, or one by its number. The first is for the store and has what others want of it, as
// "pharmacy_order" elements in "items". The second is for a pharmacy and has what it ordered there, as
// "central_store_order" elements in "items".
TChainReply GetPharmacyOrdersReport(const QDateTime& From, const QDateTime& To, int No = -1);
TChainReply GetCentralOrdersReport(const QDateTime& From, const QDateTime& To, int No = -1);

// Goods that the central store sends for an order, lot by lot; the service makes the documents of both.
struct TCentralTransferInfo {
    struct TLot {
        int DeliveryItemID;
        int Quantity;
    };
    struct TArticle {
        int ArticleID;
        int TotalQuantity;
        int AtomicFactor;
        QList<TLot> Lots = {};
    };

    int DelTypeID, SrcPharmID, DestPharmID, OrderID, StoreUserID;
    QString StoreUserName, Remark;
    QList<TArticle> Articles = {};
};

struct TCentralTransferReply {
    bool IsDone = false; // else the messages say why
    int TransferID = -1;
    int SrcDocID = -1;
    int DestDocID = -1;
    int SrcDocumentNo = -1;
    int DestDocumentNo = -1;
    Currency TotalAmount = {};
    QStringList Messages = {};
};

enum class ETransferAction { Ship, Reject };
TCentralTransferReply ProcessCentralTransfer(ETransferAction Action, const TCentralTransferInfo& Transfer);

// What the central store has, as "available_article" elements in "available_articles".
TChainReply GetCentralAvailableArticles(int StorePharmID);
