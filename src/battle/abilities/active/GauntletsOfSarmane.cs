/*
 * Strikes two rings around the caster with the same damage range but different numbers of hits, in
 * one atomic group.
 */
namespace KalnBattle;

/// <summary>Hits enemies next to the caster, and with less damage those one tile farther away.</summary>
public sealed class GauntletsOfSarmaneAbility()
    : AActiveAbility(TargetingOptions.SelfCastIfEnemyInCustomRangeOptions(Reach), AbilityAttackType.Others)
{
    private const int Reach = 2;

    public TargetsSelector GetAllTargetsSelector() => GetAdjacentTargets() + GetOuterRing(GetAdjacentTargets());

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Cached so that the outer ring is measured against the enemies found before the first
        // strike, even if that strike kills some. With GetHits 3 and GetHits2 2, adjacent enemies
        // take 5 hits and the outer ones 2.
        var adjacent = DSL.Cache(GetAdjacentTargets());
        ExecuteAtomic(
            Strike(adjacent, MinMaxDamage(abilityState), DSL.Direct(GetHits() + GetHits2()))
            & Strike(GetOuterRing(adjacent), MinMaxDamage(abilityState), DSL.Direct(GetHits2())),
            entities, GroupType.DamageChain);
    }

    private TargetsSelector GetAdjacentTargets() => DSL.Unique(DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true));
    /// <summary>
    /// The search covers both rings, so the adjacent enemies must be subtracted.
    /// </summary>
    private TargetsSelector GetOuterRing(TargetsSelector adjacent) => DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTile, Reach, unique: true) - adjacent;
}
