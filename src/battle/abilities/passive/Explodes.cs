namespace KalnBattle;

/// <summary>Damages all adjacent units when the owner dies, in proportion to its maximum health. The kills are credited to its killer.</summary>
public sealed class ExplodesAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Melee;

    /// <summary>The damage of the explosion. It is higher for a unit that was ramming others.</summary>
    public static IAmountFormula GetDamage(DSLFactory dsl)
    {
        var ramming = dsl.ConditionalAmount(
            dsl.HasEffect(dsl.Owner, EffectType.RammingSpeed_ExtraExplode, onlyActive: true),
            dsl.ConfigConst(ActiveAbilityType.RammingSpeed, dsl.Owner, Const.extraDmgPct));
        return dsl.PercentageOf(
            dsl.StatAmount(dsl.Owner, StatType.Health, StatPart.Maximum, selectionType: UnitSelectionType.Any),
            dsl.Sum(dsl.ConfigConst(TriggeredAbilityType.Explodes, dsl.Owner, Const.extraDmgPct), ramming));
    }

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath2(triggerOnOverkill: true, triggerOnSteppable: true) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AbilityAreaDamage(
        DSL.Owner, DSL.AdjacentTiles(DSL.Owner), GetDamage(DSL), AbilityType,
        new AbilityDamageBehaviourOptions { DamageProfile = DSL.Direct(DamageProfileType.DirectDamage), OverrideKiller = DSL.Actor });
}
