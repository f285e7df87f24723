namespace KalnBattle;

public sealed class BossAdjutantEffect_Old() : BonusEffect(TriggeredAbilityType.BossAdjutant_Old)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Constant(Const.dmgPctReduction), OwnerIsAttacked);
}

/// <summary>Its level says how many more attacks the adjutant can answer this turn.</summary>
public sealed class BossAdjutantEffect() : BonusEffect(TriggeredAbilityType.BossAdjutant)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgPctReduction), OwnerIsAttacked);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_EffectActivation
            ? React(DSL.OwnerIsAlive() & DSL.IsOwnersTurn(), DSL.SetEffectLevel(DSL.Get(effect), Constant(Const.nrOfAttacks)))
            : null;
}
