#pragma once

#include <QString>

// What packs bear that name no wholesaler of their own.
inline constexpr char DistributorSticker[] = "LA";

// What a supplier calls the pharmacy's articles: one code for an article, and one article for a code. An
// empty code is none, and changes nothing.

// The user's choice: whatever else the supplier's code or the article was linked with is forgotten.
void LinkSupplierCode(int SupplierID, int ArticleID, const QString& Code);

// As a stored delivery tells, inside its unit of work. When both are linked already, each elsewhere, it
// raises, or leaves them so: two articles of another pharmacy may be one here.
enum class ECodeClash { Refuse, Leave };
void LearnSupplierCode(int SupplierID, int ArticleID, const QString& Code,
                       ECodeClash OnClash = ECodeClash::Refuse);
