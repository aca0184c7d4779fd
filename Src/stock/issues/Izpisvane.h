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

// Customer and supplier of the goods that move between the fund's linked codes.
constexpr int CodeTransferPartnerID = -100;

// What the user may change above the lines of an issue document.
struct TIssueHeader {
    QDateTime DocumentDate = N18Now();
    QString Remark;
    QVariant CustomerID; // null: nobody
    int ReasonID = irNone;
    QDate InvPaymentDate = DocumentDate.date();
    int InvPaymentTypeID = 1;
    int SespaInvCorTypeID = 0; // for the drug agency, as is the next
    QString CountryCode;

    bool operator==(const TIssueHeader&) const = default;
};

// Goods that leave a store without a sale: a write-off, a sample, a protocol or a shortage. A plain value;
// stock moves only when it is saved, by the difference to what was stored.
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
    int DocumentNo = 0; // a new one gets its own when it is stored
    int UserID;
    std::vector<TIzpisvaneArticle> Articles;

    QVariant InnerInvoiceNo; // of a protocol; null: none
    QDate InnerInvoiceDate;
    bool WantsInvoice = false; // the next save draws the number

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
    bool IsReadOnly() const;  // it has become a sale, or a transfer, or its points aren't settled
    bool MayBeEdited() const; // by the user's rights, and by its age
    QString GetCaption() const;
    QString GetAltCaption() const; // when the customer is the pharmacy's own firm

    int GetNextDocumentNo() const;
    int FindIDByDocumentNo(int No) const;   // -1 when there is none
    void PrepareNew(const QString& Remark); // for the default customer
    void Load(int ID);

    // A new one that isn't saved yet outlives a crash in a file. Saving notes that the file's work is done.
    QString RecoverFile;
    void WriteRecoverFile(const QString& FileName) const;
    void ReadRecoverFile(const QString& FileName);

    TIzpisvaneArticle* FindArticle(int ArticleID);
    TIzpisvaneArticle& ArticleFor(int ArticleID);                    // added where it is missing
    TIssuedLots OfferedLots(const TIzpisvaneArticle& Article) const; // with what is given of them
    void AddArticleAllLots(int ArticleID);                           // all that can be sold of it

    // Why changed articles may not move now; empty when they may.
    QString CheckInventoryMode() const;
    QString CheckCentralLock() const;

    // Header, lines, packs and invoice number in one commit; afterwards it is as stored, and after a failure
    // as it was. False for one without lines: a new one is not stored, a stored one is deleted.
    bool Save();
    void SaveHeader();
    void DeleteInvoice();

    double LoyaltyPointsOf(const TIzpisvaneArticle& Article) const;
    double TotalLoyaltyPoints() const;
    void RegisterLoyaltyBonusArticles(); // takes them from the card, under the document's ID and so once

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
