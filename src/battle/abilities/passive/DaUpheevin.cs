namespace KalnBattle;

// Base of the abilities for units that appear where others are defeated next to the owner, and that explode when they are defeated.

public abstract class DaUpheevinPart : BaseTriggeredAbility
{
    protected string SummonId => Config.GetStringConstant(Const.summonId);

    /// <summary>Whether the target is one of the units that appear. Visual ids are compared, because they are the same at every level.</summary>
    protected AbilityTrigger TargetIsSummon => DSL.AreEqual(DSL.VisualUnitIdFromUnit(DSL.Target), DSL.VisualUnitIdFromUnitId(DSL.Get(SummonId)));
}

public sealed class DaUpheevin_SummonAbility : DaUpheevinPart
{
    /// <summary>The visual id of the units that appear.</summary>
    public static string? GetVisualId(IBattleQuery query, AbilityConfiguration configuration) =>
        new UnitVisualIdFromUnitId(query, new DirectStringFormula(configuration.GetStringConstant(Const.summonId))).Calculate(default).Value;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDefeated) & !DSL.HasTrait(DSL.Target, UnitTrait.Steppable) & !TargetIsSummon
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.Any);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var place = DSL.MainTileOfUnits(DSL.Target);
        return DSL.Spawn(
            DSL.Owner, DSL.First(DSL.CanAddUnit(place + DSL.AdjacentTiles(place)), 1), SummonId,
            SummonOptions(abilityState) with
            {
                BehaviourBeforeTriggers = MarkAsJustSummoned(), Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget),
            });
    }
}

/// <summary>Damages the enemies next to a defeated unit, and adjacent friends of its own kind.</summary>
public sealed class DaUpheevin_DamageAbility : DaUpheevinPart
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDefeated) & TargetIsSummon & DSL.AreFriends(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var neighbours = DSL.AdjacentUnits(DSL.Target, unique: true);
        return DSL.Inform(TagKey.Target_Id, DSL.Target)
            & DSL.AttackWithAbilityDamage(
                DSL.Target, DSL.Enemies(DSL.Target, neighbours) + (DSL.Friends(DSL.Target, neighbours) & DSL.UnitsWithSameVisualId(DSL.Target)),
                MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), AbilityType);
    }
}
