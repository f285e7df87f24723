namespace KalnBattle;

/// <summary>Of the others only the owner's master is hurt.</summary>
public sealed class BigBadaBoomReworkedAbility : DyingExplosion
{
    protected override AbilityTrigger IsKilledOutright(TargetsSelector unit) => DSL.HasTrait(unit, UnitTrait.Summon);

    protected override AbilityBehaviour Damage(TargetsSelector unit) => DSL.If(
        DSL.AreEqual(unit, DSL.Parent(DSL.Owner)),
        DSL.DirectDamage(DSL.Owner, unit, DSL.ConfigVar(TriggeredAbilityType.BigBadaBoomReworked, DSL.Owner, Var.hp), AbilityType));
}
