/*
 * Plays the group of an ability. OnInitialized reads from the group's source whether it is an
 * active ability, a triggered ability or an effect, and ExecuteInternal then looks for matching
 * visuals: those of the caster, a copy of a template, or default ones. SetupAndExecuteAbility runs
 * them and cleans up once they report their end, and PlayMessages then takes care of the messages
 * that are left. Abort stops the visuals, including those of a weapon that a passive ability may
 * use.
 */
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>
/// Passes the group of an ability to its visuals. Messages that the visuals don't play are played one by one afterwards, as is the whole group if there are no visuals, so that the board agrees with the battle in the end.
/// </summary>
public sealed class Ability_Power_GroupHandler(
    IKalnGameViews views, IVisualBattleQuery query, Effects effects, IQueueableStepHandlerFactory stepHandlerFactory,
    IQueueableGroupHandlerFactory groupHandlerFactory, KalnAbilityVisualBundleConfiguration abilityVisualConfiguration, IKalnGameHud hud,
    IStateMachineActions stateMachineActions) : GenericGroupHandlerBase(stepHandlerFactory, groupHandlerFactory)
{
    /// <summary>
    /// Both are cleared when the visuals end, so that a later Abort doesn't stop them again and
    /// Name falls back to _name.
    /// </summary>
    private AbilityVisualsBase? _abilityVisuals, _attackVisuals;
    private string _name = "Ability_None";
    /// <summary>
    /// At most one of these three types is set for a group. None is set if the source can't be
    /// parsed, which leads to default visuals.
    /// </summary>
    private ActiveAbilityType? _activeAbilityType;
    private TriggeredAbilityType? _triggeredAbilityType;
    private EffectType? _effectType;

    public override string Name => _abilityVisuals?.ToString() ?? _name;

    public override string ToString() =>
        $"[Ability_Power_GroupHandler ({_activeAbilityType?.ToString() ?? _triggeredAbilityType?.ToString() ?? _effectType?.ToString() ?? "not parsed"}): {_abilityVisuals}]";

    protected override void OnInitialized()
    {
        (_activeAbilityType, _triggeredAbilityType, _effectType) = (null, null, null);
        // The kinds are tried in this order, so a name that exists in several enums counts as an
        // active ability first, then as a triggered one.
        if (EnumExt.TryParse(Group.Source, out ActiveAbilityType active))
        {
            _activeAbilityType = active;
            _name = $"Ability_Active:{active}";
        }
        else if (EnumExt.TryParse(Group.Source, out TriggeredAbilityType triggered))
        {
            _triggeredAbilityType = triggered = StaticAbilityVisualRules.CorrectAbilityIdForVisualsAndIcon(triggered);
            _name = $"Ability_Passive:{triggered}";
        }
        else if (EnumExt.TryParse(Group.Source, out EffectType effect))
        {
            _effectType = effect;
            _name = $"Ability_Effect:{effect}";
        }
        foreach (var step in Group.GetStepMessagesRecursively(StepType.AddUnit))
        {
            // Units that this group will add are announced before ExecuteInternal starts any
            // visuals. A step that was already executed has nothing left to announce.
            if (!step.WasExecuted) views.AddPendingUnit(step.EntityId, step);
        }
    }

    protected override void ExecuteInternal()
    {
        // Visuals for an active ability come from the caster and stay with it, hence false. Those
        // for an effect are a copy, hence true. A passive ability may yield either.
        var (visuals, isOwned) = _activeAbilityType is { } active ? (GetActiveVisuals(active), false)
            : _effectType is { } effect ? (GetEffectVisuals(effect), true)
            : _triggeredAbilityType is { } triggered ? GetPassiveVisuals(triggered)
            : (null, false);
        if (visuals == null) (visuals, isOwned) = (CreateDefaultVisuals(), true);
        SetupAndExecuteAbility(visuals, isOwned);
    }

    public override void Abort()
    {
        _abilityVisuals?.Stop();
        StopAttackVisuals();
        base.Abort();
    }

    protected override void AbortInternal() { }

    private AbilityVisualsBase? GetActiveVisuals(ActiveAbilityType type)
    {
        if (views.GetActor(Group.EntityId) is not { } caster)
        {
            KalnViewLogger.Log(
                "Ability_Power_GroupHandler.GetActiveAbilityVisuals: cannot find unitView", LogTopic.BattleVisuals, LogLevel.Error,
                StackDict.New("entityId", Group.EntityId, "ability", type, "isBattleOver", views.IsBattleOver()));
        }
        else if (caster.GetActiveAbility(type) is { } visuals)
        {
            return visuals;
        }
        // Reached both without a caster and with a caster that lacks these visuals. Null makes
        // ExecuteInternal use default visuals.
        if (!StaticBattleRules.ActiveAbility.IsVisualsOptionalAbility(type))
        {
            Warn($"Unit {Group.EntityId} has no ability visuals for ability {type}. Is this intended? Put an exception into IsVisualsOptionalAbility");
        }
        return null;
    }

    private AbilityVisualsBase GetEffectVisuals(EffectType type)
    {
        // A template from the configuration goes before the one from the catalog. Either way the
        // caller gets a copy, so the template itself can serve later groups.
        if (abilityVisualConfiguration.TriggeredEffectAbilityVisualsPrefab(type) is { } template) return CopyAsGlobalVisual(template);
        if (!AbilityVisualsCatalog.ShowsDeedsOf(type) && !StaticBattleRules.Effect.IsVisualsOptionalEffectAbility(type))
        {
            Warn($"No ability visuals mapped for effect type {type}. Is this intended? Put an exception into IsVisualsOptionalEffectAbility");
        }
        return CopyAsGlobalVisual(AbilityVisualsCatalog.GetOfEffect(type));
    }

    private (AbilityVisualsBase? Visuals, bool IsOwned) GetPassiveVisuals(TriggeredAbilityType type)
    {
        var caster = views.GetActor(Group.EntityId);
        AbilityVisualsBase? visuals = caster?.GetPassiveAbility(type);
        // If the caster has no visuals of its own, whatever is found below is a copy that has to
        // be destroyed afterwards. If nothing is found, ExecuteInternal creates default visuals
        // and sets the flag itself.
        bool isOwned = visuals == null;
        if (visuals == null && abilityVisualConfiguration.GlobalTriggeredAbilityTypeToAbilityVisualPrefab(type) is { } global)
        {
            visuals = CopyAsGlobalVisual(global);
        }
        // Without a caster the search goes on from the global template to that of the tile and at
        // last to the catalog, so the result isn't null. With a caster it ends after the global
        // template.
        if (caster == null)
        {
            TriggerAbilityFlyout();
            if (visuals == null && abilityVisualConfiguration.TileTriggeredAbilityTypeToAbilityVisualPrefab(type) is { } ofTile)
            {
                visuals = CopyAsGlobalVisual(ofTile);
            }
            visuals ??= CopyAsGlobalVisual(AbilityVisualsCatalog.Get(type, ""));
        }
        else if (visuals?.HasOption(AbilityVisualsOption.NeedsNormalAttackVisuals) == true)
        {
            SetupAttackVisualsForPassiveAbility(caster, type);
        }
        return (visuals, isOwned);
    }

    private AbilityVisualsBase CopyAsGlobalVisual(AbilityVisualsBase template)
    {
        var copy = EngineObject.Clone(template);
        views.AddGlobalVisual(copy);
        return copy;
    }

    private DefaultVisuals CreateDefaultVisuals()
    {
        var visuals = new SceneObject(Group.Source ?? "").Add<DefaultVisuals>();
        visuals.ShowAnimation = _activeAbilityType != null;
        views.AddGlobalVisual(visuals);
        return visuals;
    }

    /// <param name="isOwned">Whether the visuals belong to the caster's model. Others are destroyed afterwards.</param>
    private void SetupAndExecuteAbility(AbilityVisualsBase visuals, bool isOwned)
    {
        // isOwned is true for visuals that were created for this group. OnVisualsFinished removes
        // and destroys those, while visuals of the caster's model come with false and remain for
        // their next use.
        _abilityVisuals = visuals;
        var isDone = false;
        try
        {
            Init(visuals);
            visuals.Execute(OnVisualsFinished);
        }
        catch (Exception e)
        {
            MessagePlaying.Report(e, Name, Group);
            visuals.Stop();
            OnVisualsFinished();
        }

        void OnVisualsFinished()
        {
            // The end may be reported twice, for example if Execute calls back and then throws, so
            // that the catch block calls again. The second call must not play the messages again.
            if (isDone) return;
            isDone = true;
            StopAttackVisuals();
            if (isOwned)
            {
                views.RemoveGlobalVisual(visuals);
                if (visuals != null) EngineObject.Destroy(visuals.SceneObject);
            }
            // The state is cleared before PlayMessages, because finishing the group may start the
            // next message before the call returns.
            _abilityVisuals = null;
            hud.HandleOnAbilityVisualsFinished(Group.IsRoot(GroupType.Ability_Power));
            PlayMessages();
        }
    }

    private void Init(AbilityVisualsBase visuals) =>
        visuals.Init(StepHandlerFactory, GroupHandlerFactory, views, query, effects, Group, Input ?? [], stateMachineActions);

    /// <summary>Creates the visuals of a weapon, so that the ability's visuals can let the caster attack with it.</summary>
    private void SetupAttackVisualsForPassiveAbility(AUnitView caster, TriggeredAbilityType type)
    {
        _attackVisuals = caster.CreateAttackAbilityForPassive();
        if (_attackVisuals is { } attack)
        {
            Init(attack);
            // The attack is only prepared here. The ability's visuals decide when it plays.
            attack.PrepareExecution();
            return;
        }
        KalnViewLogger.Log(
            "Ability_Power_GroupHandler.SetupAttackVisualsForPassiveAbility: cannot find normal attack visuals", LogTopic.BattleVisuals, LogLevel.Error,
            StackDict.New("entityId", Group.EntityId, "ability", type));
    }

    /// <summary>Stops the visuals of the weapon. They react to the caster's animations, and would also play with all later attacks.</summary>
    private void StopAttackVisuals()
    {
        if (_attackVisuals != null) _attackVisuals.Stop();
        _attackVisuals = null;
    }

    private void TriggerAbilityFlyout()
    {
        if (Group.GetStepMessage(step => step.Type == StepType.Info && step.Tags.ContainsKey(TagKey.Ability_Begins_Flyin)) != null) hud.ShowEndBombardment();
    }

    private static void Warn(string message) => KalnViewLogger.Log(message, LogTopic.BattleVisuals, LogLevel.Warning);
}
