namespace KalnBattle;

/// <summary>Spawns units in the front rows at the start of each of the owner's turns. The spawned units attack at once.</summary>
public sealed class Reinforcements_SummonAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.First(DSL.SortByRow(DSL.CanAddUnit(DSL.AllTiles()), sameColumnIsRandom: true), Variable(Var.nrOfSummons, abilityState)),
        Config.GetStringConstant(Const.unitId), SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget) });
}

/// <summary>Damages the owner when a unit dies that this ability can spawn.</summary>
public sealed class Reinforcements_DamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.OwnerIsTarget
        & DSL.AreFriends(DSL.Owner, DSL.Target, UnitTeamSelectionType.ByOriginalTeam)
        & DSL.AreEqual(DSL.VisualUnitIdFromUnit(DSL.Target), DSL.VisualUnitIdFromUnitId(DSL.Get(Config.GetStringConstant(Const.unitId))));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Owner, DmgDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Psychic), hits: 1, AbilityType)
        & DSL.Inform(TagKey.Custom_Unit_Id, DSL.Target);
}
