#pragma once

#include <QString>

// The sticker of packs that show no wholesaler of their own.
inline constexpr char DistributorSticker[] = "LA";

// What a supplier calls the pharmacy's articles: one code for an article, and one article for a code. An
// empty code is none, and changes nothing.

// Links as the user has chosen. Whatever else the supplier's
// code or the article was linked with is forgotten.
void LinkSupplierCode(int SupplierID, int ArticleID, const QString& Code);

// Links as a stored delivery tells; call it inside the delivery's unit of work. When code and article are
// both linked already, each elsewhere, that is refused or left as it is: two articles of another pharmacy may
// be one here.
enum class ECodeClash { Refuse, Leave };
void LearnSupplierCode(int SupplierID, int ArticleID, const QString& Code,
                       ECodeClash OnClash = ECodeClash::Refuse);
