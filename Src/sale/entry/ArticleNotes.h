#pragma once

#include <QWidget>

#include <map>

class QLabel;
class TArticle;
class TDeliverySale;
class TSaleItem;

// What the pharmacist should know of the article at hand, the current line or the customer. The notes stand
// under the lines, where they cover nothing and take no key; one of each kind at most.
class TArticleNotes : public QWidget {
public:
    enum EKind {
        Information,
        Promotion,
        ProducerBonus,
        ExpiringLot,
        IgnoredDiscount,
        DiscountLimit,
        Customer
    };

    TArticleNotes();

    void Note(EKind Kind, const QString& Text); // an empty text takes the note away

    void ShowArticle(const TArticle& Article, const QDateTime& SaleDate);
    void CloseArticle();
    void ShowLine(const TSaleItem* Line); // null: there is no current line

private:
    std::map<EKind, QLabel*> FNotes;
};

// The bits of a line's ExpiryWarningState.
enum TLineMark { lmQuantityCut = 1, lmExpiring = 2 };
inline const QColor LineMarkColour(255, 170, 170);

// The first lot part of a line that expires in less than 30 days, or has expired.
const TDeliverySale* FindExpiringPart(const TSaleItem& Line);
