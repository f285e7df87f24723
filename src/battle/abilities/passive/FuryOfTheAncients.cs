/*
 * Chains an attack from one adjacent enemy to a second after the owner's move. The trigger needs
 * at least one possible first target. GetTarget ranks these by predicted damage, and
 * GetSecondTargetSelector supplies the next link both for that ranking and for the real chain.
 * Prediction and strike also share the getters for damage, hits and profile, so a change to one of
 * them affects both.
 */
namespace KalnBattle;

/// <summary>After its move, the owner strikes an adjacent enemy with psychic damage, and then an enemy next to that one.</summary>
public sealed class FuryOfTheAncientsAbility : BaseTriggeredAbility
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);
    public DamageProfileType GetAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Psychic);
    public IAmountFormula GetAttackHits() => Constant(Const.nrOfHits);
    public TargetsSelector GetPossibleTargets() => DSL.AdjacentEnemies(DSL.Caster, unique: true);
    /// <summary>
    /// Friends are taken from the struck unit's side, and they need not be adjacent to the owner.
    /// </summary>
    public TargetsSelector GetSecondTargetSelector(TargetsSelector lastTarget) => DSL.Friends(lastTarget, DSL.AdjacentUnits(lastTarget, unique: true));

    public IAmountFormula GetDamagePredictionFormula(ITargetsSelector damageTarget, AbilityState abilityState) => DSL.DamagePredictionFormula(
        DSL.Caster, damageTarget, DSL.CurrentAbility, GetDamage(abilityState), GetAttackHits(), GetAttackDamageProfile(), prioritizeKills: false);

    /// <summary>The target that leads to the highest damage, including that of the second target.</summary>
    public TargetsSelector GetTarget(AbilityState abilityState)
    {
        // ActiveTarget is the candidate being ranked. One with 10 predicted damage and a neighbour
        // with 6 scores 16, and so beats a lone one with 12.
        var damage = DSL.Sum(
            GetDamagePredictionFormula(DSL.ActiveTarget, abilityState),
            GetDamagePredictionFormula(GetSecondTargetSelector(DSL.ActiveTarget), abilityState));
        return DSL.Cache(DSL.First(DSL.SortByFormula(GetPossibleTargets(), damage), 1));
    }

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor & DSL.AmountIsGreaterThanZero(GetPossibleTargets());

    /// <summary>
    /// The second target is selected before the first is struck, so the choice doesn't depend on
    /// the first one surviving.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.ChainAbilityDamage(
        GetTarget(abilityState), GetSecondTargetSelector, DSL.One, GetDamage(abilityState), AbilityType,
        DSL.AddEffect(
            EffectType.FuryOfTheAncients, AbilityStateReference, DSL.Owner, DSL.ActiveTarget, DSL.TurnsFromRounds(Constant(Const.effectTurns))),
        new AbilityDamageBehaviourOptions { DamageProfile = DSL.Direct(GetAttackDamageProfile()), Hits = GetAttackHits() },
        new() { SelectNextTargetBeforeExecutingTheLast = true });
}
