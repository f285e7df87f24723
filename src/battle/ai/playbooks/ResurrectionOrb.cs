/*
 * Uses the count of possible spawn tiles twice: capped by the summon limit it sets the chance that
 * the ability is considered, and uncapped it ranks the targets.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Is more likely to use the ability the more dead units can return.</summary>
public sealed class ResurrectionOrbPlaybook() : Playbook<ResurrectionOrbAbility>(ActiveAbilityType.ResurrectionOrb)
{
    private static readonly Fix64 _probabilityPerSummon = (Fix64)2 / 10;

    /// <summary>
    /// Three possible summons give 0.6, and five or more give 1. With none the probability is 0.
    /// </summary>
    protected override Fix64 GetUseProbability(IEntity unit) => Fix64.Clamp(_probabilityPerSummon * GetNumSummons(unit), Fix64.Zero, Fix64.One);

    /// <summary>
    /// A target without a spawn tile scores 0 and misses the minimum of 1.
    /// </summary>
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility) =>
        ScoreTargets(caster, casterPosition, context => GetNumPossibleSpawnTilesForTarget(context.Target), minUtility: 1);

    private int GetNumPossibleSpawnTilesForTarget(IEntity unit) => Ability.GetPossibleSpawnTiles(DSL.Entity(unit)).Count();
    /// <summary>
    /// Whichever is smaller counts, the summon limit or the available tiles.
    /// </summary>
    private int GetNumSummons(IEntity unit) => Math.Min(Ability.GetMaxSummons(unit), GetNumPossibleSpawnTilesForTarget(unit));
}
