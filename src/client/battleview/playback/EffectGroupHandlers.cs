/*
 * Keeps the effects on units and tiles up to date and lets their visuals animate the changes.
 * Effect_Update_GroupHandler first shows earlier steps that are still missing, then updates the
 * views and passes the step to the visuals, which GetOrCreateVisuals looks up or creates per
 * entity and type of effect. Both handlers share the EntityToTriggeredEffectVisualsMap: the first
 * one fills it, and Effect_AdditionalHits_GroupHandler takes from it the visuals that play
 * additional hits. So an update of the effect has to come before its additional hits; otherwise
 * their messages are played without these visuals.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Shows the changes of an effect. The views are updated, and the effect's visuals animate each step. There are separate visuals for each unit or tile with the effect. Handlers of this kind are reused for later groups.
/// </summary>
public sealed class Effect_Update_GroupHandler(
    IKalnGameViews views, IVisualBattleQuery query, Effects effects, IQueueableStepHandlerFactory stepHandlerFactory,
    IQueueableGroupHandlerFactory groupHandlerFactory, KalnAbilityVisualBundleConfiguration abilityVisualConfiguration,
    EntityToTriggeredEffectVisualsMap triggeredEffectVisualsMap, Behaviour routineStarter, IFlyoutManager flyoutManager,
    IStateMachineActions stateMachineActions) : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    private const string DefaultVisualsName = "DefaultVisuals";

    /// <summary>
    /// A template that is created at first need and cloned for each use. Its type stays None, by
    /// which GetOrCreateVisuals recognizes that a clone still needs its type.
    /// </summary>
    private ATriggeredEffectVisualsBase? _defaultVisuals;
    private EffectType? _effectType;

    public override string Name => $"Effect_Update_GroupHandler:{_effectType?.ToString() ?? "Unknown"}";

    protected override void ExecuteInternal()
    {
        // The type is set anew for each group, since the handler is reused. A source that can't be
        // parsed gives null, and the group's effect steps then finish without being shown.
        _effectType = EnumExt.TryParse(Group.Source, out EffectType effectType) ? effectType : null;
        base.ExecuteInternal();
    }

    protected override void AbortInternal() { }

    protected override void ExecuteStepInternal(IMessage message)
    {
        var step = message.Step!;
        if (step.Type is not (StepType.ReceiveEffect or StepType.LoseEffect or StepType.ActivateEffect or StepType.DeactivateEffect or StepType.UpdateEffect
            or StepType.UpdateEffectTurns or StepType.UpdateEffectLevel))
        {
            base.ExecuteStepInternal(message);
            return;
        }
        var finished = WhenFinished(message);
        if (_effectType is not { } effectType || StaticBattleRules.Effect.IsInvisible(effectType))
        {
            finished(message);
            return;
        }
        // Attacks on a unit may follow faster than they are shown. So earlier steps of the effect are shown before this one.
        var missing = GetEarlier(step);
        // Missing steps of another effect of this type are caught up silently, but one of the very
        // same effect means a wrong order. A step without an Effect_Id doesn't get to the indexer,
        // because GetEarlier returns an empty list for it.
        if (missing.Exists(earlier => earlier.Tags[TagKey.Effect_Id] == step.Tags[TagKey.Effect_Id]))
        {
            KalnViewLogger.Log(
                "Effect_Update_GroupHandler.ExecuteStepInternal: effect message executed out of order", LogTopic.BattleVisuals, LogLevel.Warning,
                StackDict.New("effectType", effectType, "abilityPath", step.GetAbilityPath()));
        }
        // The list ends before the current step. If steps 1, 2 and 3 of the root group concern the
        // same entity and type of effect, 2 was executed and 3 is current, only 1 is shown here.
        foreach (var earlier in missing)
        {
            // Marked first, so that a later search doesn't return the step again. The group
            // doesn't wait for its animation: the callback is empty, and only the current step
            // reports its end.
            earlier.SetExecuted();
            Show(earlier, effectType, GetOrCreateVisuals(step.EntityId, effectType), _ => { });
        }
        step.SetExecuted();
        Show(step, effectType, GetOrCreateVisuals(step.EntityId, effectType), finished);
    }

    private void Show(StepMessage step, EffectType effectType, ATriggeredEffectVisualsBase visuals, Action<IMessage> finished)
    {
        visuals.UpdateTarget(step.EntityId);
        var tags = step.Tags;
        // The effect is identified by the entity of the parent group, while the step's own entity
        // is the unit or tile that has the effect.
        var effectId = step.Parent!.EntityId;
        var actor = views.GetActor(step.EntityId);
        var tile = views.GetTileView(step.EntityId);
        switch (step.Type)
        {
            case StepType.ReceiveEffect:
                AbilityType? source = Tag(tags, TagKey.Effect_SourceActiveAbility) is { } active ? (ActiveAbilityType)active : null;
                // A triggered ability replaces an active one if both tags are present.
                if (Tag(tags, TagKey.Effect_SourceTriggeredAbility) is { } triggered) source = (TriggeredAbilityType)triggered;
                var turns = Tag(tags, TagKey.Effect_RemainingTurns);
                var level = Tag(tags, TagKey.Effect_CurrentLevel);
                var bonded = (EntityId?)Tag(tags, TagKey.BondEffect_BondedId);
                var sourceId = (EntityId?)Tag(tags, TagKey.Effect_SourceId);
                actor?.AddEffect(effectId, effectType, turns, level, bonded, sourceId, source);
                tile?.AddEffect(effectId, effectType, turns, level, source);
                UpdateUnitsAt(tile, effectType);
                // If the effect has already ended, its visuals would never be removed.
                if (actor?.Effects.ContainsKey(effectId) == false) finished(step);
                else visuals.ReceiveEffect(step, finished);
                break;
            case StepType.LoseEffect:
                actor?.RemoveEffect(effectId);
                tile?.RemoveEffect(effectId);
                UpdateUnitsAt(tile, effectType);
                visuals.LoseEffect(step, finished);
                break;
            case StepType.ActivateEffect:
                visuals.ActivateEffect(step, finished);
                break;
            case StepType.DeactivateEffect:
                visuals.DeactivateEffect(step, finished);
                break;
            case StepType.UpdateEffect:
                visuals.UpdateEffect(step, finished);
                break;
            case StepType.UpdateEffectTurns:
                // A change of turns has no animation. Without the tag nothing is updated, but the
                // step still has to finish, or the group would wait for it.
                if (Tag(tags, TagKey.Effect_RemainingTurns) is { } remainingTurns) UpdateTurns(effectId, remainingTurns);
                finished(step);
                break;
            case StepType.UpdateEffectLevel:
                if (Tag(tags, TagKey.Effect_CurrentLevel) is not { } currentLevel)
                {
                    finished(step);
                    break;
                }
                // Without a previous level the current one stands in for it, so level 3 is then
                // reported as a change from 3 to 3.
                actor?.UpdateEffectLevel(effectId, Tag(tags, TagKey.Effect_PreviousLevel) ?? currentLevel, currentLevel);
                tile?.UpdateEffectLevel(effectId, currentLevel);
                UpdateUnitsAt(tile, effectType);
                visuals.UpdateEffectLevel(step, finished);
                break;
        }
    }

    /// <summary>Updates the remaining turns. Only the owner of the effect is named, but other units and tiles may have it, too.</summary>
    private void UpdateTurns(EntityId effectId, int remainingTurns)
    {
        foreach (var unit in views.GetAllUnitViews()) unit.UpdateEffectTurns(effectId, remainingTurns);
        foreach (var machine in views.GetAllMachineViews()) machine.UpdateEffectTurns(effectId, remainingTurns);
        foreach (var tile in views.GetAllTiles())
        {
            if (!tile.Effects.ContainsKey(effectId)) continue;
            tile.UpdateEffectTurns(effectId, remainingTurns);
            UpdateUnitOn(tile);
        }
    }

    /// <summary>
    /// Null means that the tag is missing, which differs from a value of 0.
    /// </summary>
    private static int? Tag(OrderedDictionary<TagKey, int> tags, TagKey key) => tags.TryGetValue(key, out int value) ? value : null;

    private void UpdateUnitOn(TileView? tile) => tile?.GetUnit(views)?.UpdateTileEffects();

    /// <summary>Updates the unit on the tile. An attack that is marked there may also hit units beside it.</summary>
    private void UpdateUnitsAt(TileView? tile, EffectType effectType)
    {
        // A missing tile ends up in UpdateUnitOn, which does nothing for null. For a threat all
        // units are updated, not only the one on the tile.
        if (tile == null || !AbilityArt.IsThreat(effectType)) UpdateUnitOn(tile);
        else foreach (var unit in views.GetAllUnitViews()) unit.UpdateTileEffects();
    }

    /// <summary>Returns earlier steps of the same entity and type of effect that have not been shown yet, because effects of a type share their visuals.</summary>
    private static List<StepMessage> GetEarlier(StepMessage step) =>
        !step.Tags.ContainsKey(TagKey.Effect_Id) || step.RootParent is not { } root ? []
            : [.. root.GetStepMessagesRecursively(other => other == step || !other.WasExecuted && other.EntityId == step.EntityId && other.Parent!.Type == GroupType.Effect_Refresh
                && other.Tags.ContainsKey(TagKey.Effect_Id) && other.Parent.Source == step.Parent!.Source).TakeWhile(other => other != step)];

    private ATriggeredEffectVisualsBase GetOrCreateVisuals(EntityId entityId, EffectType effectType)
    {
        triggeredEffectVisualsMap.AddEntityIfNotExisting(entityId);
        if (triggeredEffectVisualsMap.GetVisualsFor(entityId, effectType) is { } existing)
        {
            // The pattern above only tests the reference. This comparison uses the engine's
            // operator, for which destroyed visuals equal null, so they are replaced by new ones.
            if (existing != null) return existing;
            triggeredEffectVisualsMap.ClearEntity(entityId); // they were destroyed with the model of the unit
        }

        var unit = views.GetUnitView(entityId);
        // Visuals that the unit itself provides are used directly; everything else is a clone. If
        // the configuration has no template, a tile gets one from the catalog, and a unit gets the
        // default visuals.
        var visuals = unit?.GetEffect(effectType) ?? EngineObject.Clone(abilityVisualConfiguration.TriggeredEffectVisualsPrefab(effectType)
            ?? (unit == null && views.GetTileView(entityId) != null ? AbilityVisualsCatalog.Get(effectType, "") : GetDefaultVisuals()));
        if (visuals.EffectType == EffectType.None) visuals.EffectType = effectType;
        visuals.Init(
            views, query, effects, flyoutManager, routineStarter, entityId, StepHandlerFactory, GroupHandlerFactory, stateMachineActions);
        visuals.SceneObject.Name = effectType.ToString();
        if (unit != null) unit.AddEffectInstance(visuals);
        else views.AddGlobalVisual(visuals);
        // Later steps and the additional hits find the visuals through this entry.
        triggeredEffectVisualsMap.AddVisualsFor(entityId, effectType, visuals);
        return visuals;
    }

    private ATriggeredEffectVisualsBase GetDefaultVisuals()
    {
        // Also true if the engine has destroyed the template, which is then created again.
        if (_defaultVisuals == null)
        {
            _defaultVisuals = new SceneObject(DefaultVisualsName).Add<DefaultTriggeredEffectVisuals>();
            _defaultVisuals.EffectType = EffectType.None;
        }
        return _defaultVisuals;
    }
}

/// <summary>Lets the visuals of an effect play the additional hits of an attack, and then plays the other messages.</summary>
public sealed class Effect_AdditionalHits_GroupHandler(
    IQueueableStepHandlerFactory stepHandlerFactory, IQueueableGroupHandlerFactory groupHandlerFactory,
    EntityToTriggeredEffectVisualsMap triggeredEffectVisualsMap) : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    private EffectType _effectType;
    /// <summary>
    /// Null until visuals have taken over a group's hits, so an abort before that has nothing to
    /// stop.
    /// </summary>
    private IAdditionalHitsEffectVisuals? _effectVisuals;

    public override string Name => $"Effect_AdditionalHits_GroupHandler:{_effectType}";

    protected override void ExecuteInternal()
    {
        // Each failed lookup only logs a warning and goes on to the call at the end, so that the
        // messages are still played.
        if (!EnumExt.TryParse(Group.Source, out _effectType))
        {
            Warn($"Additional Hits Effect type not recognized: {Group.Source}");
        }
        else if (triggeredEffectVisualsMap.GetVisualsFor(Group.EntityId, _effectType) is not { } visuals)
        {
            Warn($"Additional Hits Effect not found on unit: {_effectType}. Did you forget to execute an effect refresh?");
        }
        // The visuals may have been destroyed with the model of the unit.
        else if (visuals != null && visuals is IAdditionalHitsEffectVisuals additionalHits)
        {
            _effectVisuals = additionalHits;
            var isDone = false;
            additionalHits.ExecuteAdditionalHits(
                () =>
                {
                    // A repeated report of the end must not play the messages a second time.
                    if (isDone) return;
                    isDone = true;
                    base.ExecuteInternal();
                },
                Group);
            // Without this return, the messages would be played now instead of after the
            // additional hits.
            return;
        }
        else
        {
            Warn($"Additional Hits effect visuals not found: {_effectType}");
        }
        base.ExecuteInternal();
    }

    protected override void AbortInternal() => _effectVisuals?.StopAdditionalAttack();

    private static void Warn(string message) => KalnViewLogger.Log(message, LogTopic.BattleVisuals, LogLevel.Warning);
}
