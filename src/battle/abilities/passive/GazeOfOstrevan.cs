namespace KalnBattle;

// Selects an enemy hero, which is struck at the start of the owner's next turn.

/// <summary>Selects the hero that has dealt the most damage to the owner. The strike gets more hits for each turn in a row with the same target.</summary>
public sealed class GazeOfOstrevanAbility : BaseTriggeredAbility
{
    private const string LastTargetKey = "GazeOfOstrevan_Streak_Entity_Id", StreakKey = "GazeOfOstrevan_Streak_Amount";

    /// <summary>The number of turns in a row in which the owner has selected the same target.</summary>
    internal static IAmountFormula GetStreak(DSLFactory dsl) => dsl.GetPersistentData(TriggeredAbilityType.GazeOfOstrevan, dsl.Owner, StreakKey);

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitFinishedTurn) & DSL.IsOwnersTurn() & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var heroes = DSL.Enemies(DSL.Owner, DSL.HeroUnits(DSL.AllAliveUnits()));
        var candidates = DSL.UnitsWithTrait(heroes, UnitTrait.Thessik).Otherwise(heroes);
        var target = DSL.Cache(DSL.First(DSL.SortByFormula(DSL.Randomize(candidates), DSL.TotalDamageDealt(DSL.ActiveTarget, DSL.Owner)), 1));
        var isSame = DSL.AmountIsEqual(DSL.EntityId(target), DSL.GetPersistentData(AbilityType, DSL.Owner, LastTargetKey));
        return DSL.SetPersistentData(AbilityType, DSL.Owner, StreakKey, DSL.ConditionalAmount(isSame, DSL.Sum(GetStreak(DSL), DSL.One), DSL.One))
            + DSL.SetPersistentData(AbilityType, DSL.Owner, LastTargetKey, DSL.EntityId(target))
            + DSL.AddBondEffect(
                EffectType.GazeOfOstrevan_PendingAttack, AbilityStateReference, DSL.Owner, target, DSL.Owner, new() { StartLevel = GetStreak(DSL) });
    }
}

/// <summary>Marks a selected hero that damages the owner. Only marked heroes, and thessiks, are struck.</summary>
public sealed class GazeOfOstrevan_ApplyEngagementAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.DamageTaken) & DSL.OwnerIsTarget & DSL.HasEffect(DSL.Caster, EffectType.GazeOfOstrevan_PendingAttack);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        !DSL.HasEffect(DSL.Caster, EffectType.GazeOfOstrevan_Engaged),
        DSL.AddEffect(EffectType.GazeOfOstrevan_Engaged, AbilityStateReference, DSL.Owner, DSL.Caster));
}

public sealed class GazeOfOstrevan_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var hits = DSL.Sum(
            Constant(Const.nrOfHits), DSL.Multiply(DSL.Subtract(GazeOfOstrevanAbility.GetStreak(DSL), DSL.One), Constant(Const.extraHit)));
        var isThessik = DSL.HasTrait(DSL.Target, UnitTrait.Thessik);
        return DSL.If(
                isThessik | DSL.HasEffect(DSL.Target, EffectType.GazeOfOstrevan_Engaged),
                DSL.AttackWithAbilityDamage(
                    DSL.Caster, DSL.Target, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), hits, TriggeredAbilityType.GazeOfOstrevan))
            + DSL.If(isThessik, DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, DSL.Target))
            + DSL.RemoveEffect(DSL.Target, EffectType.GazeOfOstrevan_Engaged)
            + DSL.RemoveEffect(DSL.Target, EffectType.GazeOfOstrevan_PendingAttack);
    }
}
