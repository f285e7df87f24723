/*
 * Deals damage around a dying owner, in three variants that differ in trigger, targets and source
 * of the damage. Each trigger listens to the moment before a death and lets only the owner's own
 * death through; the behaviour then strikes what is adjacent. Two variants scale with the owner's
 * maximum health, the other uses a configured damage range.
 */
namespace KalnBattle;

// Units that take others with them.

/// <summary>All around, the harder the healthier it once was. Who killed it gets the kills.</summary>
public sealed class ExplodesAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The trigger is the owner's own death, so the ability has to be allowed for an owner that no
    /// longer counts as alive.
    /// </summary>
    public override bool AllowForDeadOwner => true;
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    /// <summary>More for units that ram others.</summary>
    public static IAmountFormula GetDamage(DSLFactory dsl)
    {
        // Without the active effect this adds nothing to the percentage.
        var ramming = dsl.ConditionalAmount(
            dsl.HasEffect(dsl.Owner, EffectType.RammingSpeed_ExtraExplode, onlyActive: true),
            dsl.ConfigConst(ActiveAbilityType.RammingSpeed, Const.extraDmgPct));
        // The percentages are summed before they are applied: 50 and 25 make 75, so a maximum
        // health of 40 gives 30 damage. UnitSelectionType.Any keeps a dead owner's health
        // readable.
        return dsl.PercentageOf(
            dsl.StatAmount(dsl.Owner, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.Any),
            dsl.Sum(dsl.ConfigConst(TriggeredAbilityType.Explodes, Const.extraDmgPct), ramming));
    }

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath2(triggerOnOverkill: true, triggerOnSteppable: true) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AbilityAreaDamage(
        DSL.Owner, DSL.AdjacentTiles(DSL.Owner), GetDamage(DSL), AbilityType,
        new AbilityDamageBehaviourOptions { DamageProfile = DSL.Direct(DamageProfileType.DirectDamage), OverrideKiller = DSL.Actor });
}

/// <summary>Only an owner that is blown to pieces does so.</summary>
public sealed class ItsGonnaBlowAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// triggerOnOverkill has to stay true, because the next condition accepts nothing but
    /// overkills.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.TargetIsOverkilled() & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AbilityAreaDamage(
        DSL.Owner, DSL.AdjacentTiles(DSL.Owner), MinMaxDamage(abilityState), AbilityType,
        new AbilityDamageBehaviourOptions
        {
            DamageProfile = DSL.DamageProfileFromConfig(Config), Hits = Constant(Const.nrOfHits), OverrideKiller = DSL.Actor,
        });
}

/// <summary>Spares one faction.</summary>
public sealed class PutridExplosion_Ability : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath2(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The configured faction is subtracted from the adjacent units below, so its members are
        // spared whichever side they are on.
        var units = DSL.AdjacentUnits(DSL.Owner, unique: false);
        var health = DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.Any);
        return DSL.AttackWithAbilityDamage(
            DSL.Owner, units - DSL.UnitsFromFaction(units, Config.GetStringConstant(Const.factionId)),
            DSL.PercentageOf(health, Constant(Const.extraDmgPct)), DamageProfileType.DirectDamage, hits: 1, AbilityType);
    }
}
