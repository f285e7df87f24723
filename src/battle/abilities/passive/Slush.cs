namespace KalnBattle;

/// <summary>After its move, the owner freezes its own tiles, and the adjacent tiles with effects that ice can replace. Each tile with such an effect raises the owner's attack.</summary>
public sealed class SlushAbility : AfterOwnMoveAbility
{
    private static readonly EffectType[] _freezable = [.. StaticBattleRules.Effect.GetEffectTypesToReplace(EffectType.Ice).Where(type => type != EffectType.Ice)];

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var origin = DSL.Tiles(DSL.Caster);
        var wet = DSL.Cache(DSL.EntitiesWithEffects(DSL.AdjacentTiles(origin) + origin, _freezable), matchAbilityEntities: false);
        return DSL.AddEffect(EffectType.Ice, AbilityStateReference, origin + wet)
            & DSL.ChangeStat(
                DSL.Caster, new(StatType.Attack, StatPart.Current), ChangeStatMode.Add, DSL.Multiply(DSL.Count(wet), Variable(Var.extraDmg, abilityState)));
    }
}
