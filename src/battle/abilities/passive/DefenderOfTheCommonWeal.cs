namespace KalnBattle;

/// <summary>Gives adjacent friends extra damage, and a chance of extra hits, in ranged attacks. The owner's drones do the same at a greater range.</summary>
public sealed class DefenderOfTheCommonWealAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.HasTrait(DSL.Owner, UnitTrait.Summon),
        AddToOwner(EffectType.DefenderOfTheCommonWeal_ExtraDmgDrone) + AddToOwner(EffectType.DefenderOfTheCommonWeal_ExtraHitsDrone),
        AddToOwner(EffectType.DefenderOfTheCommonWeal_ExtraDmg) + AddToOwner(EffectType.DefenderOfTheCommonWeal_ExtraHits));

    /// <summary>The friends that the owner helps. A drone skips those that have the effect already.</summary>
    public static TargetsSelector GetBaseBuffTargetSelector(DSLFactory dsl, bool isDrone, EffectType effectType) => dsl.UnitsWithRangedWeapons(
        isDrone
            ? dsl.EntitiesIsNotTargetOfEffect(dsl.SurroundingFriends(dsl.Owner, 2, unique: true), [effectType])
            : dsl.AdjacentFriends(dsl.Owner, unique: true));

    public TargetsSelector GetTurnsUnitSelector() => GetTurnsUnitSelector(DSL, DSL.Owner);

    /// <summary>The unit whose turns determine the chance: the unit itself, or the one that spawned it.</summary>
    internal static TargetsSelector GetTurnsUnitSelector(DSLFactory dsl, TargetsSelector unit) =>
        dsl.Units(dsl.Parent(unit), unique: true, UnitSelectionType.Any).Otherwise(unit);

    public IAmountFormula GetChance() => DSL.Min(DSL.OneHundred, DSL.Multiply(Constant(Const.chance), DSL.UnitTurnsStarted(GetTurnsUnitSelector())));

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.chanceCurrent] = GetChance().Calculate(entities) };
}
