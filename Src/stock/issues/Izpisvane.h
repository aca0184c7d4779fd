#pragma once

#include "Platform/values/Errors.h"
#include "Src/core/database/SeenRows.h"
#include "Src/core/documents/DeliveryKind.h"
#include "Src/core/ProgramClock.h"
#include "Src/stock/issues/IssueKinds.h"
#include "Src/stock/issues/IzpisvaneArticle.h"
#include "Src/stock/issues/LoyaltyIssue.h"
#include "Src/verification/packs/MissingPacks.h"

#include <QVariant>

#include <optional>

// Stands for customer and supplier when goods move between the fund's linked codes.
constexpr int CodeTransferPartnerID = -100;

// What the user may change above the lines of an issue document.
struct TIssueHeader {
    QDateTime DocumentDate = N18Now();
    QString Remark;
    QVariant CustomerID; // null for nobody
    int ReasonID = irNone;
    QDate InvPaymentDate = DocumentDate.date();
    int InvPaymentTypeID = 1;
    int SespaInvCorTypeID = 0; // this and the next are for the drug agency
    QString CountryCode;

    bool operator==(const TIssueHeader&) const = default;
};

// Goods that leave a store without a sale: a write-off, a sample, a protocol or a shortage. This is a plain
// value: stock moves only when it is saved, by the difference to what was stored.
//
//     TIzpisvane Protocol(ikProtocol, false);
//     Protocol.PrepareNew("Изтекъл срок");
//     Protocol.AddArticleAllLots(ArticleID);
//     Protocol.Save();
class TIzpisvane : public TIssueHeader {
public:
    TIzpisvane(TIssueKind Kind, bool IsNZOK);

    TIssueKind Kind;
    bool IsNZOK;
    int ID = -1;
    int DocumentNo = 0; // a new document gets its number when it is stored
    int UserID;
    std::vector<TIzpisvaneArticle> Articles;

    QVariant InnerInvoiceNo; // of a protocol; null when it has none
    QDate InnerInvoiceDate;
    bool WantsInvoice = false; // the next save draws an invoice number

    std::optional<TLoyaltyIssue> Loyalty;

    const TIssueType& Type() const { return IssueType(Kind, IsNZOK); }
    TDeliveryKind FromStore() const { return IsNZOK ? dkNZOK : dkFreeSale; }
    bool IsNew() const { return ID < 0; }
    bool HasInvoice() const { return !InnerInvoiceNo.isNull(); }
    bool HasLines() const;
    bool HasPayments() const;
    bool IsHeaderModified() const { return FStoredHeader != *this; }
    bool IsModified() const;
    bool IsForOwnCompany() const;
    bool IsReadOnly() const;  // the document has become a sale or a transfer, or its points aren't settled
    bool MayBeEdited() const; // judges by the user's rights, and by the document's age
    QString GetCaption() const;
    QString GetAltCaption() const; // for documents whose customer is the pharmacy's own firm

    int GetNextDocumentNo() const;
    int FindIDByDocumentNo(int No) const;   // -1 when there is none
    void PrepareNew(const QString& Remark); // the customer is the default one
    void Load(int ID);

    // The file in which a new document outlives a crash until
    // it is saved. Saving notes that the file's work is done.
    QString RecoverFile;
    void WriteRecoverFile(const QString& FileName) const;
    void ReadRecoverFile(const QString& FileName);

    TIzpisvaneArticle* FindArticle(int ArticleID);
    TIzpisvaneArticle& ArticleFor(int ArticleID); // adds the article when it is missing
    // With the quantities that the document takes of them.
    TIssuedLots OfferedLots(const TIzpisvaneArticle& Article) const;
    void AddArticleAllLots(int ArticleID); // takes all that can be sold of the article

    // These answer why changed articles can't be moved now. Empty when they can.
    QString CheckInventoryMode() const;
    QString CheckCentralLock() const;

    // Stores header, lines, packs and invoice number in one commit. After it this object is as stored, and
    // after a failure as it was. False for a document without lines: a new one is not stored, and a stored
    // one is deleted.
    bool Save();
    void SaveHeader();
    void DeleteInvoice();

    double LoyaltyPointsOf(const TIzpisvaneArticle& Article) const;
    double TotalLoyaltyPoints() const;
    // Takes the points from the card; the document's ID makes that happen once.
    void RegisterLoyaltyBonusArticles();

    TMissingPacks GetMissingEMVSPacks() const;
    TProductState GetEMVSProductStateID() const;
    bool HasEMVSArticles() const;

private:
    TIssuedLots ReadLots(int ArticleID, const char* Condition) const;
    QString ListChangedArticles(const std::function<bool(int ArticleID)>& IsBarred) const;
    bool Store();
    void StoreHeader();
    void StoreInvoice() const;
    void StoreInvoicedAmounts() const;
    void StoreLot(const TIzpisvaneArticle& Article, const TIzpisvaneArticleItem& Lot) const;
    void ReleaseLot(const TIzpisvaneArticle& Article, const TIzpisvaneArticleItem& Lot) const;
    void Withdraw() const;
    int FirstLineOf(int ArticleID) const;

    TIssueHeader FStoredHeader = *this;
    TSeenRows FSeenHeader;
};

class EUnableToDecreaseQLeftException : public EError {
public:
    EUnableToDecreaseQLeftException(const TIzpisvaneArticle& Article, const TIzpisvaneArticleItem& Lot);
};
