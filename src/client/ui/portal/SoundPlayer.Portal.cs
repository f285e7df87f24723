/*
 * Maps the moments of a summon to named sound events and hands them to Post, with the rarity or
 * block type built into the name where the sound depends on it.
 */
using KalnBattle;

namespace KalnClient;

// The gate and what comes through it
public partial class SoundPlayer
{
    public virtual void OnPurchaseSummoningPortal() => Post("purchaseSummoningPortal");
    public virtual void OnSummonWaterSequence() => Post("summonWaterspoutSequence");
    public virtual void OnSummonWaterSequence10Addon() => Post("summonWaterspoutSeuqnece10Addon");
    /// <summary>
    /// The enum's name becomes part of the event, as in "summonSparkEpic", so renaming a rarity
    /// changes which event is posted.
    /// </summary>
    public virtual void OnSummonSpark(Rarity rarity) => Post($"summonSpark{rarity}");
    public virtual void OnSummonBlockShow(Rarity rarity) => Post($"summonBlock{rarity}");
    public virtual void OnSummonFirstBlockDescend() => Post("summonBlockFirstDescend");
    /// <summary>
    /// Chosen by the block type alone, as in "summonBlockUnitOpen".
    /// </summary>
    public virtual void OnSummonBlockOpen(SummonBlockType type, Rarity rarity) => Post($"summonBlock{type}Open");
    /// <summary>
    /// Two sounds cover the whole range. The comparison relies on the rarities being declared in
    /// ascending order.
    /// </summary>
    public virtual void OnSummonRewardRarityEffect(Rarity rarity) => Post(rarity >= Rarity.Epic ? "summonRarityEffectHigh" : "summonRarityEffectLow");
    public virtual void OnSummonPlateTurn() => Post("summonPlateTurn");
    public virtual void OnSummonEndScreenItem() => Post("summonEndScreenItem");
    public virtual void OnSummonEndScreenLaurelFlip() => Post("summonEndScreenLaurelFlip");
}
