namespace KalnBattle;

// What follows the use of an ability, by the owner or by others.

/// <summary>The owner grows stronger whenever a hero beside it in battle uses an ability.</summary>
public sealed class FuelledByFury_ExtraDamageAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitPostAbility) & DSL.AreFriends(DSL.Owner, DSL.Caster) & DSL.IsHero(DSL.Caster)
        & !DSL.HasTrait(DSL.Caster, UnitTrait.MachineOfWar) & DSL.IsActiveAbilityCountedAsUsed();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffectOrIncreaseLevel(EffectType.FuelledByFury_ExtraDamage, AbilityStateReference, DSL.Owner, DSL.Owner, DSL.One);
}

/// <summary>From its second round on, the owner attacks by itself once it has used an ability and all of it is done.</summary>
public sealed class HyperAggressionAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitActiveAbility) & DSL.OwnerIsCaster & DSL.AmountIsGreater(DSL.RoundsStarted(DSL.Owner), DSL.One);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom
            ? DSL.PerformAIAttackFromCurrentPosition(DSL.Caster)
            : DSL.TriggerAbilityDelayed(DSL.Owner, AbilityType);
}

/// <summary>An attack on the mind calls somebody to the owner's side, who attacks at once.</summary>
public sealed class MasterOfTheTutelaries_SummonAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.Attack) & DSL.HasEffect(DSL.Owner, EffectType.MasterOfTheTutelaries) & DSL.AreEnemies(DSL.Owner, DSL.Target)
        & !DSL.IsObjectOrSteppable(DSL.Target) & DSL.CurrentAttackDamageProfilesContain(DamageProfileType.Psychic);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.Custom ? Summon(abilityState) : DSL.TriggerAbilityDelayed(DSL.Owner, AbilityType);

    private AbilityBehaviour Summon(AbilityState abilityState)
    {
        var unitId = Config.GetStringConstant(Const.unitId_2);
        var free = DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Owner));
        var tile = DSL.PickRandomly(DSL.TilesUnitCanAttackFrom(free, DSL.Owner, unitId).Otherwise(free), 1);
        return DSL.KillDeadUnits(DSL.Killer(DSL.ActiveTarget), DSL.Children(DSL.Owner))
            & DSL.RemoveEffect(DSL.AllAliveUnits(), EffectType.TwyrraOstelle_JustSummonedEffect)
            & DSL.Spawn(DSL.Owner, tile, unitId, SpawnUnitOptions.WithStatsFromConfig2(Config, abilityState) with
            {
                Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget),
            });
    }
}

/// <summary>Hands its vengeance on to whom it repairs.</summary>
public sealed class SerathonsBlessingAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitRepaired) & DSL.OwnerIsCaster & DSL.HasEffect(DSL.Owner, EffectType.MachineVengeance) & !DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var level = DSL.EffectLevel(DSL.EffectFromOwner(DSL.Owner, EffectType.MachineVengeance));
        return DSL.AddEffectOrIncreaseLevel(EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, DSL.Target, level)
            & DSL.RemoveEffect(DSL.Owner, EffectType.MachineVengeance);
    }
}
