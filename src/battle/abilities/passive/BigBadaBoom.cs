namespace KalnBattle;

/// <summary>The owner takes all around it along when it dies: some at once, the others by damage.</summary>
public abstract class DyingExplosion : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: true) & DSL.OwnerIsTarget;

    // One explosion may kill a neighbour of the next.
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        DSL.AdjacentUnits(DSL.Owner, unique: true),
        unit => DSL.If(DSL.IsAlive(unit), DSL.If(IsKilledOutright(unit), DSL.Kill(DSL.Owner, unit), Damage(unit))));

    protected abstract AbilityTrigger IsKilledOutright(TargetsSelector unit);
    protected abstract AbilityBehaviour Damage(TargetsSelector unit);
}

public sealed class BigBadaBoomAbility : DyingExplosion
{
    protected override AbilityTrigger IsKilledOutright(TargetsSelector unit) =>
        DSL.HasTrait(unit, UnitTrait.Summon) | DSL.IsUnitWithId(unit, Config.GetStringConstant(Const.unitId))
        | DSL.IsUnitWithId(unit, Config.GetStringConstant(Const.unitId_2));

    protected override AbilityBehaviour Damage(TargetsSelector unit) => DSL.AttackWithAbilityDamage(
        DSL.Owner, unit, DSL.PercentageOf(DSL.StatAmount(unit, StatType.Health, StatPart.Maximum), Constant(Const.dmgPct)), GetDamageProfile(), GetHits(),
        AbilityType);
}

/// <summary>Of the others only the owner's master is hurt.</summary>
public sealed class BigBadaBoomReworkedAbility : DyingExplosion
{
    protected override AbilityTrigger IsKilledOutright(TargetsSelector unit) => DSL.HasTrait(unit, UnitTrait.Summon);

    protected override AbilityBehaviour Damage(TargetsSelector unit) => DSL.If(
        DSL.AreEqual(unit, DSL.Parent(DSL.Owner)),
        DSL.DirectDamage(DSL.Owner, unit, DSL.ConfigVar(TriggeredAbilityType.BigBadaBoomReworked, DSL.Owner, Var.hp), AbilityType));
}
