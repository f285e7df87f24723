/*
 * Puts an effect on an owner, either by renewing one that is there or by creating a new entity.
 * Execute raises the pre-trigger, checks immunity and works out the duration, then tries
 * UpdateExistingEffect. Only if that finds nothing does it build the entity, remove an effect that
 * it replaces and register it through AddNewEffect. The owner's ActiveEffectIds is the list that
 * both searches read and that AddNewEffect extends. Either way ends with a refresh of the effects
 * in play.
 */
namespace KalnBattle;

/// <summary>Puts an effect on a unit or tile. An effect of the type that is there already is renewed; otherwise a new one is added, which may replace another.</summary>
public sealed class AddEffectOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    /// <summary>
    /// The result names an entity only when a new one was created; after a renewal its entity is
    /// null. An immune or shielded owner gives the default result.
    /// </summary>
    public AddEffectResult Execute(IEntity? source, IEntity owner, EffectBuilder effectBuilder, EffectType effectType, AddEffectOptions options)
    {
        var action = EffectsDatabase.GetEffect(effectType);
        var entities = new AbilityEntities(caster: source, actor: source, target: owner, owner: owner, triggerAbilityOrEffect: effectType);
        // Raised before the immunity check, so reactions can still change its outcome. It is
        // raised even for an effect that is then refused.
        Processor.EvaluateAbilitiesImmediately(EventTriggerType.PreEffectAdded, entities);
        if (action.EntityIsImmuneToEffect(owner) || owner.HasEnemyShield()) return default;

        var turns = options.Turns;
        // Turns given by the caller win over the default of the effect type. If neither exists,
        // turns stays null and no duration is set.
        if (turns == null && StaticBattleRules.Effect.DefaultAmountOfRounds(effectType) is { } rounds) turns = BattleQuery.ConvertRoundsToTurns(rounds);
        var level = options.StartLevel ?? 1;

        IEntity? added = null;
        if (!UpdateExistingEffect(owner, action, effectType, turns, level, options.ParentEffect, options.StatModifierValue))
        {
            added = effectBuilder((EntityId)State.GetMatch().NextId(), effectType);
            var effect = added.GetComponent<EffectComponent>();
            effect.EffectType = effectType;
            effect.Level = level;
            // The link to the parent has to be set before RemoveExistingEffect, which uses it to
            // spare the parent.
            if (options.ParentEffect is { } parent)
            {
                parent.GetComponent<EffectComponent>().SubEffects.Add(added.Id);
                effect.ParentEffect = parent.Id;
            }
            // Done before the new effect is in the owner's list, so the search for effects to
            // replace cannot hit the new one.
            RemoveExistingEffect(owner, effect);
            AddNewEffect(source, owner, added, effect, turns);
            // The effect is refreshed before EffectAdded is raised, so reactions come after that
            // refresh.
            Processor.ImmediatelyRefreshEffects(added.Id);
            Processor.EvaluateAbilitiesImmediately(EventTriggerType.EffectAdded, entities);
        }

        RefreshEffects(RefreshEffectTrigger.EffectsChanged);
        if (action is UntargetableEffect) Processor.EvaluateAbilities(EventTriggerType.UnitBecameUntargetable, entities);
        return new(added);
    }

    /// <returns>Whether an existing effect was renewed, so that no new one is needed.</returns>
    private bool UpdateExistingEffect(
        IEntity owner, IEffect action, EffectType effectType, int? turns, int level, IEntity? parentEffect, int? statModifierValue)
    {
        if (!StaticBattleRules.Effect.IsUpdatable(effectType) || FindExistingEffect(owner, action, effectType, parentEffect) is not { } existing) return false;

        // The new amount is stored before action.Update runs, so the update can work with it.
        if (statModifierValue is { } amount && existing.TryGetComponent<StatModifierComponent>(out var statModifier)) statModifier.Amount = amount;
        var effect = existing.GetComponent<EffectComponent>();
        if (effect.IsActive)
        {
            // The loop runs over a copy, so a change to the target list during Update cannot break
            // it. Targets that no longer exist are skipped.
            foreach (var targetId in effect.AppliedTargetIds.ToArray())
                if (State.Get(targetId) is { } target) action.Update(owner, target, existing);
        }
        // Taken before SetTurns overwrites it, because RenewParts recognises the parts by the old
        // number.
        int? before = effect.HasTurns ? effect.RemainingTurns : null;
        if (turns is { } newTurns) SetTurns(effect, newTurns);
        effect.Level = level;
        // In a simulation the component is changed, but no steps are published and the parts are
        // not renewed.
        if (State.InSimulationMode) return true;
        Publish(owner, existing, effect, turns);
        if (before is { } remaining && turns != null) RenewParts(effect, remaining);
        return true;
    }

    /// <summary>Renews the parts of an effect that would have ended together with it. Parts are added only once, so they would be missing for the rest of the effect.</summary>
    private void RenewParts(EffectComponent whole, int remaining)
    {
        foreach (var id in whole.SubEffects)
        {
            // An equal number of turns left is the sign that a part would have ended with the
            // whole. If the whole had 2 turns left and is renewed to 4, a part with 2 left goes to
            // 4 and one with 1 left stays at 1. The same old number is passed down to nested
            // parts; below a part that is skipped, nothing is renewed.
            if (State.Get(id) is not { } entity || entity.GetComponent<EffectComponent>() is not { HasTurns: true, Removed: false } part || part.RemainingTurns != remaining) continue;
            SetTurns(part, whole.RemainingTurns);
            Events.StartGroup(GroupType.Effect_Refresh, entity.Id, part.EffectType.ToString(), null);
            Events.Action(StepType.UpdateEffectTurns, part.OwnerId, new() { { TagKey.Effect_RemainingTurns, part.RemainingTurns } });
            Events.FinishGroup();
            RenewParts(part, remaining);
        }
    }

    /// <summary>
    /// Without a parent, the first effect of the type matches. With one, only a part of that same
    /// parent does, so parts of other effects are not renewed by mistake.
    /// </summary>
    private IEntity? FindExistingEffect(IEntity owner, IEffect action, EffectType effectType, IEntity? parentEffect)
    {
        // Such effects get a new entity each time, so they are never renewed.
        if (action.AlwaysCreateOneEntityPerEffect) return null;
        foreach (var id in owner.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
        {
            var entity = State.Get(id)!;
            var effect = entity.GetComponent<EffectComponent>();
            if (effect.EffectType == effectType && (parentEffect == null || effect.ParentEffect == parentEffect.Id)) return entity;
        }
        return null;
    }

    /// <summary>
    /// The step for turns is sent only when a duration was given; the level is sent each time.
    /// </summary>
    private void Publish(IEntity owner, IEntity entity, EffectComponent effect, int? turns)
    {
        Events.StartGroup(GroupType.Effect_Refresh, entity.Id, effect.EffectType.ToString(), null);
        Events.Action(StepType.UpdateEffect, owner.Id, new());
        if (turns != null) Events.Action(StepType.UpdateEffectTurns, effect.OwnerId, new() { { TagKey.Effect_RemainingTurns, effect.RemainingTurns } });
        Events.Action(StepType.UpdateEffectLevel, effect.OwnerId, new() { { TagKey.Effect_CurrentLevel, effect.Level } });
        Events.FinishGroup();
    }

    /// <summary>Removes the first effect that the new one replaces. A part of an effect never replaces the whole.</summary>
    private void RemoveExistingEffect(IEntity owner, EffectComponent newEffect)
    {
        var replaced = StaticBattleRules.Effect.GetEffectTypesToReplace(newEffect.EffectType);
        if (replaced.Count == 0) return;
        foreach (var id in owner.GetComponent<EffectsOwnedComponent>().ActiveEffectIds)
        {
            if (id == newEffect.ParentEffect || State.Get(id) is not { } effect) continue;
            if (!replaced.Contains(effect.GetComponent<EffectComponent>().EffectType)) continue;
            // The method returns at once, since going on through the list after a removal has
            // changed it would fail.
            Processor.RemoveEffect(effect);
            return;
        }
    }

    /// <summary>
    /// The entity joins the state and its pools first and the owner's list later, and the refresh
    /// comes last because it looks the effect up by Id. Without a source, SourceUnitId is
    /// NO_ENTITY.
    /// </summary>
    private void AddNewEffect(IEntity? source, IEntity owner, IEntity entity, EffectComponent effect, int? turns)
    {
        State.Add(entity);
        State.AddToPools(entity, EntityPool.PlayingEffects);
        Processor.RegisterEntityForTriggers(entity);
        if (StaticBattleRules.Effect.ShouldRefreshDuringSimulation(effect.EffectType)) State.AddToPools(entity, EntityPool.EffectsToSimulate);
        effect.SourceUnitId = source?.Id ?? EntityId.NO_ENTITY;
        effect.OwnerId = owner.Id;
        if (turns is { } newTurns) SetTurns(effect, newTurns);
        owner.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Add(entity.Id);
        Processor.RefreshEffects(new RefreshEffectOptions(RefreshEffectType.Automatically, RefreshEffectTrigger.EffectsChanged, entity.Id));
    }

    /// <summary>
    /// The duration starts afresh instead of being added up: an effect with 1 turn left that is
    /// renewed with 3 has 3, not 4.
    /// </summary>
    private static void SetTurns(EffectComponent effect, int turns)
    {
        effect.HasTurns = true;
        effect.InitialTurns = effect.RemainingTurns = turns;
    }
}
