/*
 * Holds two base classes for boss abilities and the breath playbooks built on the first. The
 * breath base decides how good a position is, while the summon base only sets how likely the
 * ability is to be used and leaves the scoring to its subclasses.
 */
using KalnCore;

namespace KalnBattle.AI;

/// <summary>Lets a boss breathe from where it hits the most enemies.</summary>
public abstract class ABossBreathPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType)
    where TAbility : ABossBreathAbility
{
    protected override Bucket<UnitAction> EvaluateInternal(
        IEntity caster, UnitPosition casterPosition, AbilityState abilityState, UtilityDefinition? customUtility)
    {
        var enemies = DSL.Enemies(DSL.Entity(caster), DSL.Units(Ability.ConeTiles(), unique: true));
        // The cone starts from the tiles of the planned position. Unique units keep a large enemy
        // on several cone tiles from counting more than once.
        int hit = enemies.SelectUniqueUnits(new AbilityEntities(casterTiles: casterPosition.Tiles)).Count;
        return GenerateBucket(casterPosition, caster, hit, minUtility: 1);
    }
}

/// <summary>Lets a boss summon the more readily the fewer of its summons are alive.</summary>
public abstract class ABossSummonAbilityPlaybook<TAbility>(ActiveAbilityType activeAbilityType) : Playbook<TAbility>(activeAbilityType)
    where TAbility : class
{
    private static readonly Fix64 _firstTurnProbability = Fix64.Half;

    protected override Fix64 GetUseProbability(IEntity unit)
    {
        // Up to the first started turn the chance is one half, whatever the number of summons.
        if (unit.GetBaseUnitComponent()!.StartedTurns <= 1) return _firstTurnProbability;
        int alive = unit.GetChildren(State, child => child.IsAlive(State)).Count;
        // With a maximum of 4, two living summons give 1 - 0.8 * 2 / 4 = 0.6, and four give 0.2.
        // GetMaxSummons must not return zero, as it is the divisor.
        return Fix64.One - (Fix64)8 / 10 * alive / GetMaxSummons();
    }

    /// <summary>How many the boss would like to have.</summary>
    protected abstract int GetMaxSummons();
}

/// <summary>
/// The breath playbooks only bind an ability to its type; their scoring is inherited.
/// </summary>
public sealed class BossBreathDarknessPlaybook() : ABossBreathPlaybook<BossBreathDarknessAbility>(ActiveAbilityType.BossBreathDarkness);

public sealed class BossBreathFirePlaybook() : ABossBreathPlaybook<BossBreathFireAbility>(ActiveAbilityType.BossBreathFire);

public sealed class BossBreathIcePlaybook() : ABossBreathPlaybook<BossBreathIceAbility>(ActiveAbilityType.BossBreathIce);

public sealed class BossBreathSpiderPlaybook() : ABossBreathPlaybook<BossBreathSpiderAbility>(ActiveAbilityType.BossBreathSpider);
