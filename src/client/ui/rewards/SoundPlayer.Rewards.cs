/*
 * Posts a named sound event for each moment of opening chests and collecting rewards; the methods
 * are virtual, so a subclass can replace single sounds.
 */
using KalnBattle;

namespace KalnClient;

// Chests and what lies in them
public partial class SoundPlayer
{
    public virtual void OnChestDrop() => Post("chestDrop");
    public virtual void OnChestTap() => Post("chestTap");
    public virtual void OnChestOpen() => Post("chestOpen");
    /// <summary>
    /// The text of the rarity ends the event name, so renaming a rarity changes the event.
    /// </summary>
    public virtual void OnUpgradeOrItem(Rarity rarity) => Post($"upgradeOrItemRarity{rarity}");
    public virtual void OnGoldReward() => Post("goldReward");
    public virtual void OnGemReward() => Post("gemReward");
    public virtual void OnLaurelReward() => Post("laurelReward");
    public virtual void OnQuestClaim() => Post("questClaim");
    public virtual void OnQuestXPCollect() => Post("questXpCollect");
}
