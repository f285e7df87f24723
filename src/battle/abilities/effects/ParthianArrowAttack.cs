
namespace KalnBattle;

/// <summary>Halves the damage of the first melee attack in each enemy turn. The owner then moves away and shoots back.</summary>
public sealed class ParthianArrowAttackEffect()
    : PlayerTurnEffect(TurnsEnabled.Enemy, ActivationFrequency.OncePerTurn, TriggeredAbilityType.ParthianArrow)
{
    public override int Priority => -1000;

    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForPercentDecrease(DSL.IsMeleeAttack() & DSL.OwnerIsTarget, DSL.Direct(50), DSL.Owner, TriggeredAbilityType.ParthianArrow);

    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.AttackDamageAttack) & DSL.IsMeleeAttack() & DSL.OwnerIsAlive() & DSL.OwnerIsTarget;

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        // The way back can provoke another melee attack, which must not start all this again.
        DSL.DeactivateEffect(effect)
        & DSL.PerformAIAbility(
            DSL.Owner, ActiveAbilityType.ParthianArrowAttack, allowOnlyMove: false, Config.GetNumberConstant(Const.maxMov), DSL.Caster,
            units => GetAwayFrom(units.UtilityEntity));

    private UtilityDefinition GetAwayFrom(IEntity attacker)
    {
        var awayFromAttacker = new PreferMovementAwayFromTargetUtility(attacker);
        awayFromAttacker.Init(new(State, Query, DSL, null!, null!, null!, null!), []);
        return new([new UtilityBucket([
            new(new OnlyCertainTargetUtility(attacker, takeDirectly: false)), new(UtilityType.NoMovementToTileWithAdjacentEnemies), new(awayFromAttacker),
        ])]);
    }
}
