using KalnBattle;

namespace KalnMeta;

/// <summary>The legendary event.</summary>
public interface ILegendaryEventProgression : ILiveEventBasedProgression<LegendaryHeroEventDataModule>
{
    bool IsUnlockableUnit(string unitId);

    /// <returns>None without an event.</returns>
    IAbstractStaminaProgression? GetStaminaProgression();

    /// <summary>What the chests of the event look like.</summary>
    string GetEventChestType();

    /// <summary>Where its chests are sold.</summary>
    string? GetShopSegmentId();
    bool CanClaimScorePointReward();

    /// <returns>Different for each run of the event.</returns>
    string GenerateUIEventId();

    /// <summary>Also in those that are still locked.</summary>
    bool HasAnyEnemyInAnyPlayableBattleMatchingFilter(IUnitFilter enemyFilter);
}
