/*
 * Supports friendly units by cleaning tiles, healing, resetting abilities and adding effects that
 * run out. Each ability builds its steps from selectors, and the order matters where a step
 * changes what a selector looks at or what a later action profits from. RejuvenationAbility and
 * BloodChaliceAbility also judge each target with a dynamic rule before use.
 */
namespace KalnBattle;

// Abilities that do the caster's own side good.

/// <summary>Washes everything off the tiles where the current player's units arrive.</summary>
public sealed class OceanWaveAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The tiles come from the current player's spawn points, so the chosen target has no influence
    /// on what is cleaned. Just effects of the replaceable tile kind are removed.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.RemoveEffect(DSL.SpawnPointTilesOfPlayer(DSL.CurrentPlayer()), replaceableEffectType: ReplaceableEffectType.TileEffect);
}

/// <summary>Heals, and gives the target its ability back if it has used it.</summary>
public sealed class RejuvenationAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsFriendly | TargetingRule.TargetMatchesDynamicRule),
    AbilityAttackType.Others)
{
    /// <summary>
    /// One reason is enough: a unit at full health is still valid if its ability can be reset. A
    /// null target is refused.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && (AttackQuery.EntityCanBeHealed(target, HealScope.Unit, removeEffects: true) || AttackQuery.EntityCanHaveActiveAbilityReset(target))
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Holds the target if it has used its ability, and is empty otherwise. That way a single
        // one of the two heals below finds a unit.
        var exhausted = DSL.UnitsWithUsedAbility(DSL.Target);
        // An unused ability means healing by hpToHeal_2, a used one by hpToHeal_1 plus the reset.
        // The reset stands last, because exhausted is defined by the very state that it clears.
        return DSL.Heal(DSL.Caster, DSL.Target - exhausted, Variable(Var.hpToHeal_2, abilityState))
            & DSL.Heal(DSL.Caster, exhausted, Variable(Var.hpToHeal_1, abilityState)) & DSL.ResetActiveAbility(exhausted);
    }
}

/// <summary>Friends beside the caster fight better for a while. Summons among them attack at once.</summary>
public sealed class RoyalFanfareAbility() : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfFriendAdjacentOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// Cached so that all the bonuses and the final action go to the same friends, even if units
    /// move or die meanwhile.
    /// </summary>
    public TargetsSelector FriendlyTargets() => DSL.Cache(DSL.AdjacentFriends(DSL.Owner, DSL.CasterTile, unique: true));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var friends = FriendlyTargets();
        // The summons act after the bonuses are in place, so their attack already profits from
        // them.
        return DSL.AddStaticStatModifierEffect(friends, EffectType.RoyalFanfare_ExtraDmg, StatType.Attack, Variable(Var.extraDmg, abilityState), turns: 2)
            + MoreChance(EffectType.RoyalFanfare_ExtraBlockChance, StatType.BlockChance)
            + MoreChance(EffectType.RoyalFanfare_ExtraCritChance, StatType.CriticalChance)
            + DSL.PerformAIAction(DSL.UnitsWithTrait(friends, UnitTrait.Summon), actAsAGroup: true, forced: true);

        // Only for those who have such a chance at all.
        AbilityBehaviour MoreChance(EffectType effect, StatType chance) => DSL.AddStaticStatModifierEffect(
            DSL.UnitsWithStatBiggerThan(friends, chance, StatPart.Initial, DSL.Zero), effect, chance, Variable(Var.extraChance, abilityState), turns: 2);
    }
}

/// <summary>Gives the living friends beside the caster new strength, and sets their health for it, also to less than they had.</summary>
public sealed class BloodChaliceAbility() : AActiveAbility(
    new(
        true, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsFriendly | TargetingRule.AddCasterIfAtLeastOneTarget | TargetingRule.TargetMatchesDynamicRule),
    AbilityAttackType.Others)
{
    public TargetsSelector GetTargets()
    {
        // Mechanical units are subtracted and immune ones filtered out, so neither receives the
        // health change or the effects.
        var friends = DSL.AdjacentFriends(DSL.Caster, unique: true);
        return DSL.UnitsWithoutTrait(friends - DSL.MechanicalUnits(friends), UnitTrait.Immune);
    }

    /// <summary>
    /// The percentage is taken from each target's own maximum and rounded down: 50 percent of 75
    /// gives 37. As the value is set and not added, a unit at 60 would drop to 37.
    /// </summary>
    public AbilityBehaviour GetSetHealthBehaviour() => DSL.ChangeStat(
        GetTargets(), new(StatType.Health, StatPart.Current), ChangeStatMode.Set,
        DSL.PercentageOf(DSL.StatAmount(DSL.ActiveTarget, StatType.Health, StatPart.Maximum), Constant(Const.healthPct), RoundingRule.Floor));

    /// <summary>
    /// The caster passes at once, since the targeting options can add it to the targets. Others
    /// must be adjacent and not mechanical; the &amp;&amp; binds before the ||, so those conditions
    /// do not touch the caster.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && (target.Equals(caster) || BattleQuery.AreEntitiesAdjacent(casterTiles, targetTiles) && !target.IsMechanical())
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    /// <summary>
    /// Health is set first, and the two effects of one round follow, for healing on attack and for
    /// extra melee piercing.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        GetSetHealthBehaviour()
        + DSL.AddEffect(EffectType.BloodChalice_HealOnAttack, AbilityStateReference, DSL.Owner, GetTargets(), DSL.TurnsFromRounds(1))
        + DSL.AddStaticStatModifierEffect(
            GetTargets(), EffectType.BloodChalice_ExtraPiercing, StatType.ExtraPierceMelee, Variable(Var.extraPierceRatio, abilityState),
            DSL.TurnsFromRounds(1)),
        entities);
}
