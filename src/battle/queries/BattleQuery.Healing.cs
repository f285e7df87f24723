/*
 * Answers whether units can be healed, repaired or brought back, whether a caster has reached its
 * limit of summoned units, and which effects and auras touch a target. Questions about healing and
 * repair go to _attack with the removal of effects switched off, while the revival checks read
 * stats, flags and traits directly. Both aura queries share GetInRangeAuraAmount, which counts one
 * team's aura owners whose current range reaches the target.
 */
namespace KalnBattle;

// Healing and revival, summoned units, auras and effects
public partial class BattleQuery
{
    public bool UnitCanBeHealed(IEntity unit, HealScope scope) => _attack.EntityCanBeHealed(unit, scope, removeEffects: false);

    public bool CanBeRepaired(IEntity entity, HealScope scope) =>
        _attack.EntityCanBeRepaired(entity, scope, hasStatsMissing: true, removeEffects: false);

    /// <summary>
    /// Does not ask for the Dead flag: health below 1 is enough. PreventRevive and heal blockers
    /// stop a revival, whereas CanBeResurrected ignores both.
    /// </summary>
    public bool CanBeRevived(IEntity entity, HealType healType) =>
        entity.GetStat(StatType.Health, StatPart.Current) < 1 && entity.IsAffectedByHealType(healType) &&
        !entity.HasFlag(UnitFlag.PreventRevive) && !entity.HasTrait(UnitTrait.PermaDeath) && !entity.HasHealBlockers();

    /// <summary>
    /// Requires the Dead flag on top of health below 1.
    /// </summary>
    public bool CanBeResurrected(IEntity entity, HealType healType) =>
        entity.GetStat(StatType.Health, StatPart.Current) < 1 && entity.HasFlag(UnitFlag.Dead) && entity.IsAffectedByHealType(healType) &&
        !entity.HasTrait(UnitTrait.PermaDeath);

    /// <summary>The health of a revived unit. Only one member of a squad returns.</summary>
    public int GetMaximumReviveHealth(IEntity target) => target.IsUnit()
        ? Math.Min(target.GetStat(StatType.Health, StatPart.Initial), GetGroupUnitMaxHealthWithRemainingMembers(target, aliveMembers: 1)) : 0;

    /// <summary>Whether the caster has as many summoned units as the level of its ability allows.</summary>
    public bool ReachedSummonCap(IEntity caster, AbilityType controlEdict)
    {
        AbilityState? abilityState = null;
        AbilityConfiguration? config = null;
        if (controlEdict.TriggeredAbility is { } triggered && caster.HasTriggeredAbility(triggered))
            (abilityState, config) = (caster.GetAbilityState(triggered), GetTriggeredAbilityImpl(triggered)[0].Config);
        else if (controlEdict.ActiveAbility is { } active && caster.HasActiveAbility(active))
            (abilityState, config) = (caster.GetAbilityState(active), GetActiveAbilityImpl(active).Config);
        // State and configuration are set together, so the configuration is present whenever the
        // state is. A caster with neither ability gets false. With a limit of 2, the second living
        // child already makes this true.
        return abilityState is { } state && caster.GetChildren(_state).Count >= config!.GetVariableForLevel(AbilityVariableType.maxSummons, state);
    }

    public bool IsUnitImmuneTo(IEntity id, EffectType effectType) => GetEffectImpl(effectType).Spares(id);

    public bool IsInTeamAuraRange(EffectType effectType, TeamId team, IEntity target) => GetInRangeAuraAmount(effectType, team, target, returnFirst: true) > 0;

    public int GetTeamActiveAuraAmount(EffectType effectType, TeamId team, IEntity target) =>
        GetInRangeAuraAmount(effectType, team, target, returnFirst: false);

    /// <summary>The effects of this type in the order in which they started, including inactive ones.</summary>
    public List<IEntity> GetActiveEffects(EffectType effectType, IEntity? target = null)
    {
        List<IEntity> found = [];
        foreach (var effect in _state.GetPool(EntityPool.PlayingEffects))
        {
            var component = effect.GetComponent<EffectComponent>();
            // Without a target the type alone decides.
            if (component.EffectType == effectType && (target == null || component.TargetIds.Contains(target.Id))) found.Add(effect);
        }
        return found;
    }

    private int GetInRangeAuraAmount(EffectType effectType, TeamId team, IEntity target, bool returnFirst)
    {
        if (GetEffectImpl(effectType) is not IAuraEffect aura) return 0;
        // This range limits the search, so it must be at least as large as the current range of
        // any owner; units beyond it are never looked at.
        int maxRange = aura.GetMaxRange().Calculate(new AbilityEntities(target: target, owner: target));
        int amount = 0;
        foreach (var unit in GetSurroundingUnits(target, maxRange))
        {
            if (!unit.HasTrait(aura.GetTrait()) || unit.GetCurrentTeamId(_state) != team) continue;
            // Each owner has its own current range: with a widest range of 3, an owner whose range
            // is now 2 does not count at distance 3.
            if (aura.GetCurrentRange().Calculate(new AbilityEntities(target: target, owner: unit)) < GetDistance(unit, target)) continue;
            amount++;
            // One hit settles the yes-or-no question, so the remaining units are spared.
            if (returnFirst) break;
        }
        return amount;
    }
}
