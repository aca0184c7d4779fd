#pragma once

class TForm;

// The windows of master data, for whoever opens them.
TForm* NewArticleGroupsForm();
