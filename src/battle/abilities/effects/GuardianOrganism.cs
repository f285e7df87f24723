namespace KalnBattle;

/// <summary>The owner and adjacent friends take less damage until the owner's next turn: a percentage, up to a number of points.</summary>
public sealed class GuardianOrganism_DamageReductionEffect() : BonusEffect(TriggeredAbilityType.GuardianOrganism)
{
    protected override TargetsSelector Targets => DSL.Owner + AdjacentFriends;

    protected override EffectBonus? DefenceDamage => Minus(
        DSL.Min(DSL.PercentageOf(DSL.CurrentDamage(), Variable(Var.dmgReductionPct)), Variable(Var.dmgReduction)), OwnerIsAttacked, by: DSL.Effect);

    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.TurnStart_EffectActivation) & DSL.IsOwnersTurn();

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        GetRemoveEffectBehaviour(effect);
}
