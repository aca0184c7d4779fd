#pragma once

class TArticle;

// Prints a shelf label through the companion program for labels, after the user has looked over its texts.
void PrintArticleLabel(const TArticle& Article);
