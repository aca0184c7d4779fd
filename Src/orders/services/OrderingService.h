#pragma once

#include "Platform/values/Currency.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/orders/internet/OrderChannel.h"
#include "Src/orders/services/ServiceSettings.h"

// The dialects of ordering services. The supplier's sticker tells which one his service speaks.
enum class EServiceDialect { Distributor, Resource, Plain };
EServiceDialect DialectOf(int SupplierID);

struct TDeliveryNoteLine {
    QString Code, Name, Batch, Certificate, ExpiryDay; // yyyymmdd
    QString Quantity, Price, InvoicedPrice, PharmacyPrice; // as the service has sent them
};
struct TDeliveryNote {
    QString OrderNumber, InvoiceNo;
    QDate Date;
    bool IsForFund = false;
    QVariant Discount, NetWithoutVAT, VAT, Net; // null when they can't be read
    std::vector<TDeliveryNoteLine> Lines;
};

// A supplier's ordering service: each question is one request in XML. Raises ERefused with the service's own
// words, EHTTPStatus for another status than success, EError when there was no answer.
class TOrderingServiceClient {
public:
    TOrderingServiceClient(const TWSOrderSettings& Settings, EServiceDialect Dialect);

    std::function<void()> OnWaiting; // called many times a second; raising in it ends the request

    // Lists for catalogues. The root of each has at least one element of the named kind.
    TXMLDocument Prices() const;              // Item
    TXMLDocument ArticleDescriptions() const; // Article; only the distributor's central service has it
    TXMLDocument PromotionMasterData() const; // PromoItem; only the distributor's central service has it

    std::vector<TTour> Tours() const;

    struct TReply {
        QString Number, Page; // the service's number of the order, and a page that it shows to the user
    };
    TReply Send(const TInternetOrder& Order) const; // for a proforma it only asks what the order would cost

    std::vector<TDeliveryNote> DeliveryNotes(QDate From, QDate To) const;

private:
    QByteArray Post(int Operation, const QString& Request) const;
    QByteArray PostToCentre(const QString& Operation, const QString& Request) const;
    QByteArray Exchange(const QString& Server, const QStringList& Path, const QString& User,
                        const QString& Password, const QString& Request) const;

    const QString FServer, FUser, FPassword, FCustomer, FStore;
    const EServiceDialect FDialect;
};
