/*
 * Answers what experience books cost, give and how many the player holds, and adds or uses them
 * up. Costs, experience and rarity come from the current configuration, amounts from the saved
 * consumable data, and the unlocked feature from the unlock data. Changes go to those records
 * first and are then saved. XpBookModel is a thin view that passes a book's id back to the
 * progression for each answer.
 */
using KalnCore;

namespace KalnMeta;

/// <summary>The player's consumables. A book that the configuration does not know gives nothing and is not used up.</summary>
public class ConsumableProgression(
    ConsumablesDto consumablesConfig, IConsumableProgressionData consumableProgressionData, IUnlockProgressionData unlockProgressionData,
    IResourceProgression resourceProgression, IUserProgressionSave userProgressionSave, IKalnLogger logger) : IConsumableProgression
{
    /// <summary>The feature that the player's first book unlocks.</summary>
    public const string XP_BOOK_FEATURE_UNLOCK = "xpBooks";

    /// <summary>
    /// Read anew by each lookup, so a configuration from UpdateConfig also counts for book models
    /// handed out before.
    /// </summary>
    private ConsumablesDto _consumablesConfig = consumablesConfig;

    public void UpdateConfig(ConsumablesDto consumablesConfig) => _consumablesConfig = consumablesConfig;

    public static XpBookDto? GetXpBookConfig(string xpBookId, ConsumablesDto consumables) => consumables.xpBooks.Find(book => book.id == xpBookId);

    public int GetCostOfBook(string xpBookId) => GetConfig(xpBookId)?.gold ?? 0;
    public int GetXpIncreaseFromBook(string xpBookId) => GetConfig(xpBookId)?.xpIncrease ?? 0;
    public int GetAmountOfBook(string xpBookId) => consumableProgressionData.GetAmount(ConsumableType.xpBooks, xpBookId);
    /// <summary>
    /// A missing book, a missing rarity or a name that does not parse gives Common. The match is
    /// case-sensitive, so "rare" is not Rare.
    /// </summary>
    public XpBookRarity GetRarityOfBook(string xpBookId) => Enum.TryParse(GetConfig(xpBookId)?.rarity, out XpBookRarity rarity) ? rarity : XpBookRarity.Common;
    public IXpBookModel GetXpBook(string xpBookId) => new XpBookModel(xpBookId, this);
    public List<IXpBookModel> GetAllXpBooks() => _consumablesConfig.xpBooks.ConvertAll(book => GetXpBook(book.id));
    public bool CanAfford(string xpBookId) => resourceProgression.HasResourceAmount(ResourceType.gold, GetCostOfBook(xpBookId));
    public bool IsXpBookUnlocked() => unlockProgressionData.IsUnlocked(XP_BOOK_FEATURE_UNLOCK);
    /// <summary>
    /// One kind of book is enough, but the same kind must be both held and affordable.
    /// </summary>
    public bool IsAnyXpBookReadyToBeUsed() => consumableProgressionData.GetAllAmount(ConsumableType.xpBooks).Any(book => book.Value > 0 && CanAfford(book.Key));

    public void AddXpBookLocally(string xpBookId, int amount)
    {
        logger.AddBreadcrumb(LogTopic.Consumables, "Add xp book: {0}, amount: {1}", xpBookId, amount);
        // The unlock comes before the save, so the feature and the new amount are stored together.
        unlockProgressionData.Unlock(XP_BOOK_FEATURE_UNLOCK);
        consumableProgressionData.Add(ConsumableType.xpBooks, xpBookId, amount);
        userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>
    /// Takes one book and saves. Gold is neither checked nor paid here, so the caller has to see to
    /// both.
    /// </summary>
    public void ConsumeXpBookLocally(string xpBookId)
    {
        logger.AddBreadcrumb(LogTopic.Consumables, "Consume xp book: {0}", xpBookId);
        consumableProgressionData.Consume(ConsumableType.xpBooks, xpBookId, 1);
        userProgressionSave.Save(UserProgressionSaveType.All);
    }

    private XpBookDto? GetConfig(string xpBookId) => GetXpBookConfig(xpBookId, _consumablesConfig);
}

public class XpBookModel(string xpBookId, IConsumableProgression consumableProgression) : IXpBookModel
{
    public string Id => xpBookId;
    public XpBookRarity GetRarity() => consumableProgression.GetRarityOfBook(xpBookId);
    public int GetAmount() => consumableProgression.GetAmountOfBook(xpBookId);
    public int GetXp() => consumableProgression.GetXpIncreaseFromBook(xpBookId);
    public int GetCost() => consumableProgression.GetCostOfBook(xpBookId);
    public bool CanAfford() => consumableProgression.CanAfford(xpBookId);
}
