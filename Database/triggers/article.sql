-- Whatever needs a special form is a controlled drug.

SET TERM ^;

CREATE TRIGGER ARTICLE_IS_DRUG FOR ARTICLE BEFORE INSERT OR UPDATE
AS
BEGIN
    NEW.IS_DRUG = IIF(NEW.DRUG_TYPE_ID > 0, 'T', 'F');
END^

SET TERM ;^
