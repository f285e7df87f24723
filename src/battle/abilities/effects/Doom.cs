namespace KalnBattle;

/// <summary>Enemies at exactly the configured distance take extra damage from the friends of the unit that added the effect.</summary>
public sealed class Doom_extraDmgEffect() : BonusEffect(TriggeredAbilityType.Doom)
{
    protected override TargetsSelector Targets =>
        DSL.SurroundingEnemies(DSL.Owner, Constant(Const.range), unique: true) -
        DSL.SurroundingEnemies(DSL.Owner, DSL.Subtract(Constant(Const.range), DSL.One), unique: true);

    protected override EffectBonus? AttackDamage => Plus(
        DSL.If(ActorIsSylvarin, Variable(Var.extraDmg_2), Variable(Var.extraDmg)),
        OwnerIsAttacked & DSL.AreFriends(DSL.Actor, SourceUnit) & !DSL.AreEqual(DSL.Actor, SourceUnit) & (ActorIsSylvarin | IsNormalAttack))
        with { AbilityOrEffect = null };

    private AbilityTrigger ActorIsSylvarin => DSL.HasFaction(DSL.Actor, UnitFaction.Sylvarin);
}
