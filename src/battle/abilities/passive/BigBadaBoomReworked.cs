namespace KalnBattle;

/// <summary>The explosion kills summoned units. Of the other units only the one that spawned the owner is damaged.</summary>
public sealed class BigBadaBoomReworkedAbility : DyingExplosion
{
    protected override AbilityTrigger IsKilledOutright(TargetsSelector unit) => DSL.HasTrait(unit, UnitTrait.Summon);

    protected override AbilityBehaviour Damage(TargetsSelector unit) => DSL.If(
        DSL.AreEqual(unit, DSL.Parent(DSL.Owner)),
        DSL.DirectDamage(DSL.Owner, unit, DSL.ConfigVar(TriggeredAbilityType.BigBadaBoomReworked, DSL.Owner, Var.hp), AbilityType));
}
