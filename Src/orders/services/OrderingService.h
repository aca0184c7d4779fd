#pragma once

#include "Platform/values/Currency.h"
#include "Platform/xml/XMLDocument.h"
#include "Src/orders/internet/OrderChannel.h"
#include "Src/orders/services/ServiceSettings.h"

// The three ways in which suppliers have their ordering services spoken to, by the supplier's sticker.
enum class EServiceDialect { Distributor, Resource, Plain };
EServiceDialect DialectOf(int SupplierID);

struct TDeliveryNoteLine {
    QString Code, Name, Batch, Certificate, ExpiryDay; // yyyymmdd
    QString Quantity, Price, InvoicedPrice, PharmacyPrice; // as they came
};
struct TDeliveryNote {
    QString OrderNumber, InvoiceNo;
    QDate Date;
    bool IsForFund = false;
    QVariant Discount, NetWithoutVAT, VAT, Net; // null where they can't be read
    std::vector<TDeliveryNoteLine> Lines;
};

// A supplier's ordering service: each question is one request in XML. Raises ERefused with the service's own
// words, EHTTPStatus for another status than success, EError when it gave no answer.
class TOrderingServiceClient {
public:
    TOrderingServiceClient(const TWSOrderSettings& Settings, EServiceDialect Dialect);

    std::function<void()> OnWaiting; // many times a second; what it raises ends the request

    // For catalogues: documents whose root has at least one such element.
    TXMLDocument Prices() const;              // Item
    TXMLDocument ArticleDescriptions() const; // Article; of the distributor's central service
    TXMLDocument PromotionMasterData() const; // PromoItem; likewise

    std::vector<TTour> Tours() const;

    struct TReply {
        QString Number, Page; // the service's number of the order, and what it shows to the user
    };
    TReply Send(const TInternetOrder& Order) const; // or asks what it would cost

    std::vector<TDeliveryNote> DeliveryNotes(QDate From, QDate To) const;

private:
    QByteArray Post(int Operation, const QString& Request) const;
    QByteArray PostToCentre(const QString& Operation, const QString& Request) const;
    QByteArray Exchange(const QString& Server, const QStringList& Path, const QString& User,
                        const QString& Password, const QString& Request) const;

    const QString FServer, FUser, FPassword, FCustomer, FStore;
    const EServiceDialect FDialect;
};
