/*
 * Sets out what can be asked of and done with experience books. Methods with an id serve callers
 * that know the book, while IXpBookModel ties the same questions to one book for display.
 */
namespace KalnMeta;

/// <summary>Experience books.</summary>
public interface IConsumableProgression
{
    void AddXpBookLocally(string xpBookId, int amount);
    void ConsumeXpBookLocally(string xpBookId);
    int GetCostOfBook(string xpBookId);
    int GetXpIncreaseFromBook(string xpBookId);
    int GetAmountOfBook(string xpBookId);
    XpBookRarity GetRarityOfBook(string xpBookId);
    IXpBookModel GetXpBook(string xpBookId);
    List<IXpBookModel> GetAllXpBooks();
    bool IsXpBookUnlocked();
    bool IsAnyXpBookReadyToBeUsed();
    bool CanAfford(string xpBookId);
}

public interface IXpBookModel
{
    string Id { get; }
    XpBookRarity GetRarity();
    int GetAmount();
    int GetXp();
    int GetCost();
    bool CanAfford();
}
