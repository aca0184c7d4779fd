#pragma once

class TArticle;

// Prints a shelf label: through the companion program for labels, after the user has looked over its texts,
// or else on the printer for barcode labels.
void PrintArticleLabel(const TArticle& Article);
