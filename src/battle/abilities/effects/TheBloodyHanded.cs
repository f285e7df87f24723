namespace KalnBattle;

/// <summary>Gives friends of the Sylvarin faction extra damage against targets on burning tiles.</summary>
public sealed class TheBloodyHandedEffect() : UnstoppableEffect(TriggeredAbilityType.TheBloodyHanded)
{
    protected override TargetsSelector Targets =>
        DSL.UnitsFromFaction(DSL.Friends(DSL.Owner, DSL.AllAliveUnits() - DSL.Owner), UnitFaction.Sylvarin);

    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), DSL.OwnerIsActor & DSL.HasEffect(DSL.MainTileOfUnits(DSL.Target), EffectType.Fire), by: SourceUnit);
}
