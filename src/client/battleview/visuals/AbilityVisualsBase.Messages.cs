/*
 * Finds messages in the group of an ability, turns them into the units and tiles they belong to,
 * and plays or hits them. Searches go to MainGroup, and the playing methods hand the resulting
 * lists to Utils.Flow.Execute. GetConcerned and BringsAttacks walk RootGroup instead, which can be
 * a different group when a subclass overrides GetMainGroup. Init has to run first, because it sets
 * both groups and fills HitTargets; PrepareExecution then supplies the Caster on which the choice
 * between help and harm can depend. Single hits run as separate coroutines counted in
 * _amountOfSeparateTasksRunning, and ExecuteRoutine waits for that count to return to zero after
 * the ability has played.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

// What a recipe asks of its group, plays of it, and hits. "Recursively" means at any depth; all else looks at the direct messages.
public abstract partial class AbilityVisualsBase
{
    public GroupMessage? GetGroupMessage(GroupType type) => MainGroup.GetGroupMessage(type);
    public GroupMessage? GetGroupMessage(ActiveAbilityType abilityType) => MainGroup.GetGroupMessage(abilityType);
    /// <summary>
    /// Takes the first entry of the full list, so it gives null when no group matches.
    /// </summary>
    public GroupMessage? GetGroupMessage(TriggeredAbilityType abilityType) => GetGroupMessages(abilityType).FirstOrDefault();

    public List<GroupMessage> GetGroupMessages(GroupType type, EntityId? entityId = null, Func<GroupMessage, bool>? constraint = null) =>
        MainGroup.GetGroupMessages(type, entityId, constraint);
    public List<GroupMessage> GetGroupMessages(GroupType[] groupTypes) => MainGroup.GetGroupMessages(groupTypes);
    public List<GroupMessage> GetGroupMessages(Func<GroupMessage, bool> constraint) => MainGroup.GetGroupMessages(constraint);
    public List<GroupMessage> GetGroupMessages(ActiveAbilityType abilityType) => MainGroup.GetGroupMessages(abilityType);
    public List<GroupMessage> GetGroupMessages(TriggeredAbilityType abilityType) => MainGroup.GetGroupMessages(abilityType);
    /// <summary>
    /// An effect is recognised by the name in the group's Source, not by its GroupType, so groups
    /// of different types can match the same effect.
    /// </summary>
    public List<GroupMessage> GetGroupMessages(EffectType effectType) => GetGroupMessages(group => Is(group, effectType));
    /// <summary>
    /// A missing parent gives an empty list, so the result of a failed search can be passed in
    /// directly.
    /// </summary>
    public List<GroupMessage> GetGroupMessages(GroupMessage parent, GroupType groupType) => parent?.GetGroupMessages(groupType) ?? [];

    /// <summary>Returns the groups of abilities and effects.</summary>
    public List<GroupMessage> GetGroupMessages() => GetGroupMessages(group =>
        EnumExt.TryParse(group.Source, out EffectType _) || EnumExt.TryParse(group.Source, out TriggeredAbilityType _)
        || EnumExt.TryParse(group.Source, out ActiveAbilityType _));

    public List<GroupMessage> GetGroupMessagesRecursively(GroupType type, EntityId? entityId = null, Func<GroupMessage, bool>? constraint = null) =>
        MainGroup.GetGroupMessagesRecursively(type, entityId, constraint);
    public List<GroupMessage> GetGroupMessagesRecursively(GroupType[] types) => MainGroup.GetGroupMessagesRecursively(types);
    public List<GroupMessage> GetGroupMessagesRecursively(TriggeredAbilityType abilityType) => MainGroup.GetGroupMessagesRecursively(abilityType);
    public List<GroupMessage> GetGroupMessagesRecursively(ActiveAbilityType abilityType) => MainGroup.GetGroupMessagesRecursively(abilityType);
    public List<GroupMessage> GetGroupMessagesRecursively(EffectType effectType) => MainGroup.GetGroupMessagesRecursively(effectType);
    public List<GroupMessage> GetGroupMessagesRecursively(Func<GroupMessage, bool> constraint) => MainGroup.GetGroupMessagesRecursively(constraint);

    public StepMessage? GetStepMessage(StepType stepType) => MainGroup.GetStepMessage(stepType);
    public StepMessage? GetStepMessage(GroupMessage parent, StepType stepType) => parent?.GetStepMessage(stepType);
    public List<StepMessage> GetStepMessages(StepType stepType, EntityId? entityId = null, Func<StepMessage, bool>? constraint = null) =>
        MainGroup.GetStepMessages(stepType, entityId, constraint);
    public List<StepMessage> GetStepMessages(StepType[] stepTypes) => MainGroup.GetStepMessages(stepTypes);
    public List<StepMessage> GetStepMessages(Func<StepMessage, bool> condition) => MainGroup.GetStepMessages(condition);
    public List<StepMessage> GetStepMessagesRecursively(StepType type, EntityId? entityId = null, Func<StepMessage, bool>? constraint = null) =>
        MainGroup.GetStepMessagesRecursively(type, entityId, constraint);
    public List<StepMessage> GetStepMessagesRecursively(StepType[] types) => MainGroup.GetStepMessagesRecursively(types);
    public List<StepMessage> GetStepMessagesRecursively(Func<StepMessage, bool> constraint) => MainGroup.GetStepMessagesRecursively(constraint);
    /// <summary>
    /// Any index outside the list, a negative one included, gives null instead of an exception.
    /// </summary>
    public StepMessage? GetInfoMessage(int i) => GetInfoMessages().ElementAtOrDefault(i);
    public List<StepMessage> GetInfoMessages() => GetStepMessages(StepType.Info);

    /// <summary>Returns the messages of the effect, except steps by which the same unit or tile both gains and loses it.</summary>
    public List<GroupMessage> GetEffectMessages(EffectType effectType) => WithoutPassingEffects(GetGroupMessages(effectType));
    /// <summary>
    /// Looks at the list after passing effects were filtered out, so it can be null even though a
    /// group of this effect exists.
    /// </summary>
    public GroupMessage? GetEffectMessage(EffectType effectType) => GetEffectMessages(effectType).FirstOrDefault();

    /// <inheritdoc cref="GetEffectMessages"/>
    public List<GroupMessage> GetEffectMessagesRecursively(EffectType effectType) => WithoutPassingEffects(GetGroupMessagesRecursively(effectType));
    public GroupMessage? GetEffectMessageRecursively(EffectType effectType) => GetEffectMessagesRecursively(effectType).FirstOrDefault();

    /// <summary>
    /// Filters the given groups themselves by type and keeps their order. It doesn't look at the
    /// messages inside them.
    /// </summary>
    public static List<GroupMessage> GetGroupMessagesFromGroups(IEnumerable<GroupMessage> parents, GroupType type) => [.. parents.Where(group => group.Type == type)];
    public static List<GroupMessage> ConvertMessages(IEnumerable<IMessage> messages) => GetGroups(messages);
    /// <summary>
    /// Steps have no group and drop out here, so the result can be shorter than the input even when
    /// groupType is null and every type is accepted.
    /// </summary>
    public static List<GroupMessage> GetGroups(IEnumerable<IMessage> messages, GroupType? groupType = null) =>
        [.. messages.Select(message => message.Group).OfType<GroupMessage>().Where(group => groupType == null || group.Type == groupType)];
    /// <summary>
    /// The condition also holds for groups whose Source isn't a triggered ability at all, such as
    /// those of effects, because a failed parse counts as "not this ability".
    /// </summary>
    public static Func<GroupMessage, bool> GroupAbilityCondition_Except(TriggeredAbilityType abilityType) =>
        group => !(EnumExt.TryParse(group.Source, out TriggeredAbilityType type) && type == abilityType);

    /// <summary>
    /// Puts each direct message into exactly one of two new lists, both in the order of the group.
    /// The messages stay in the group, so splitting alone plays and removes nothing.
    /// </summary>
    public static (List<IMessage> Matching, List<IMessage> Others) SplitGroup(GroupMessage group, Func<IMessage, bool> matchFunction)
    {
        List<IMessage> matching = [], others = [];
        foreach (var message in group.Messages) (matchFunction(message) ? matching : others).Add(message);
        return (matching, others);
    }

    /// <summary>
    /// Steps have no group, so their type compares as null and they land in Others together with
    /// the groups of other types.
    /// </summary>
    public static (List<IMessage> Matching, List<IMessage> Others) SplitGroupByGroupType(GroupMessage group, GroupType groupType) =>
        SplitGroup(group, message => message.Group?.Type == groupType);

    // The views to which messages belong, each of them once

    public static OrderedSet<EntityId> GetEntityIdsFromMessages(IEnumerable<IMessage> messages) => [.. messages.Select(message => message.EntityId)];

    /// <summary>
    /// Collects the ids of the messages inside the groups, not the ids of the groups themselves.
    /// Without a step type, nested groups count as well; with one, they drop out because they have
    /// no step.
    /// </summary>
    public static OrderedSet<EntityId> GetEntityIdsFromMessagesInsideGroupMessages(IEnumerable<GroupMessage> sourceGroupMessages, StepType? stepType = null) =>
        GetEntityIdsFromMessages(sourceGroupMessages.SelectMany(group => group.Messages).Where(message => stepType == null || message.Step?.Type == stepType));

    public HashSet<UnitView> GetUnitViewsFromEffectGroup(List<GroupMessage> groups) => GetUnitViews(GetEntityIdsFromMessagesInsideGroupMessages(groups));
    /// <summary>
    /// Ids for which there is no tile view are left out, so the same groups can be passed here and
    /// to GetUnitViewsFromEffectGroup to get their tiles and their units separately.
    /// </summary>
    public HashSet<TileView> GetTileViewsFromEffectGroup(List<GroupMessage> groups) => Present(GetEntityIdsFromMessagesInsideGroupMessages(groups), Views.GetTileView);
    /// <summary>
    /// Both branches use the same ids. They differ only in whether the unit lookup is told to skip
    /// pending units.
    /// </summary>
    public HashSet<UnitView> GetEffectRefreshingUnits(EffectType effectType, bool skipPendingUnits = false) => skipPendingUnits
        ? GetUnitViews(GetEntityIdsFromMessagesInsideGroupMessages(GetEffectMessages(effectType)), skipPendingUnits) : GetUnitViewsFromEffectGroup(GetEffectMessages(effectType));
    public HashSet<TileView> GetEffectRefreshingTiles(EffectType effectType) => GetTileViewsFromEffectGroup(GetEffectMessages(effectType));
    /// <summary>
    /// Only units with an ActivateEffect step directly inside a group of the effect count; a unit
    /// that merely receives the effect there is left out.
    /// </summary>
    public HashSet<UnitView> GetRemainingEffectActivationsFor(EffectType effectType) =>
        GetUnitViews(GetEntityIdsFromMessagesInsideGroupMessages(GetEffectMessages(effectType), StepType.ActivateEffect));
    public HashSet<UnitView> GetRemainingEffectReceivesFor(EffectType effectType) =>
        GetUnitViews(GetEntityIdsFromMessagesInsideGroupMessages(GetEffectMessages(effectType), StepType.ReceiveEffect));

    /// <summary>Returns the units whose displayed health will still change.</summary>
    public HashSet<UnitView> GetRemainingHealthChangingUnits() => GetChangingUnits(TagKey.UnitStats_RemainingHealth, unit => unit.Health);

    /// <inheritdoc cref="GetRemainingHealthChangingUnits"/>
    public HashSet<UnitView> GetRemainingArmorChangingUnits() => GetChangingUnits(TagKey.UnitStats_RemainingArmor, unit => unit.Armor);

    /// <summary>
    /// Measures between the positions at which the elements are shown. During a move this can
    /// differ from the distance in the state of the battle.
    /// </summary>
    public static int Distance(IBoardElementView el1, IBoardElementView el2) =>
        el1.VisualPosition.ToCubeCoordinate().Distance(el2.VisualPosition.ToCubeCoordinate());
    /// <summary>
    /// The step must carry the tag Unit_Foot_Tile_Id_1, because its value is read without a check
    /// and cast to an id.
    /// </summary>
    public static EntityId GetSpawnTileId(StepMessage spawnMessage) => (EntityId)spawnMessage.Tags[TagKey.Unit_Foot_Tile_Id_1];
    public TileView? GetSpawnTileView(StepMessage spawnMessage) => Views.GetTileView(GetSpawnTileId(spawnMessage));
    /// <summary>
    /// HitTargets can hold both unit and tile damage, so each target is first turned into the id of
    /// its unit or tile.
    /// </summary>
    public Vector3 GetHitTargetsCenter() => Utils.Board.Geometry.GetUnitsCenter(HitTargets.ConvertAll(target => Utils.Stream.Messages.GetUnitOrTileIdFromMessage(target)));
    public GroupMessage? TryGetTargetByNumber(int index) => HitTargets.ElementAtOrDefault(index);

    /// <summary>
    /// The first case also catches a null config and a null or empty list, so the later cases can
    /// rely on at least one point. Without randomising, the shots take the points in turn: with
    /// three points, shots 0, 1, 2, 3 use the indexes 0, 1, 2, 0. The number of shots must not be
    /// negative, since the remainder would be negative too.
    /// </summary>
    public static UnitViewPivotPoint GetPivotPointFromWeapon(WeaponVisualConfig config, int shotsFired) => config?.ProjectileStartPoints switch
    {
        not { Count: > 0 } => UnitViewPivotPoint.Base,
        var points when config.RandomizeProjectileStartPoints => points[Rng.Range(0, points.Count)],
        var points => points[shotsFired % points.Count],
    };

    /// <summary>
    /// Tries the prepared target, then the first hit, then the target named in RootGroup. The last
    /// one still helps before PrepareExecution has run, or when the first hit has no view. Null
    /// remains possible if none of them leads to a view.
    /// </summary>
    public virtual IBoardElementView? GetInitialTarget() =>
        InitialTarget ?? (HitTargets.Count > 0 ? Views.GetBoardElementView(HitTargets[0].EntityId) : null)
        ?? (RootGroup.InitialTarget is { } target ? Views.GetBoardElementView(target) : null);

    /// <summary>
    /// Returns the units and tiles that the ability affects without a hit, in the order of the stream and each of them once. Moves are listed separately. Effects of other abilities in the group don't count.
    /// </summary>
    protected List<(IBoardElementView Element, Concern How, IMessage Message)> GetConcerned()
    {
        List<(IBoardElementView Element, Concern How, IMessage Message)> concerned = [];
        // Starting with the hit targets keeps a unit that takes damage from being listed again for
        // a heal or an effect. Moves have their own set, so a unit that is hit, healed and pushed
        // appears once, with Concern.Move.
        HashSet<EntityId> known = [.. HitTargets.Select(target => target.EntityId)], moved = [];
        Visit(RootGroup);
        return concerned;

        // Goes into a nested group at the point where it occurs, which keeps the order of the
        // stream. Each step is judged with the group that directly holds it, because the type of
        // an effect is read from there.
        void Visit(GroupMessage group)
        {
            foreach (var message in group.Messages)
            {
                if (message.Group is { } inner)
                {
                    // Damage groups are already covered by HitTargets, and an Ability_Power group
                    // belongs to another ability, so neither is entered.
                    if (inner.Type is not (GroupType.Ability_Power or GroupType.Damage or GroupType.TileDamage)) Visit(inner);
                }
                else if (FindConcerned(message.Step!, group) is ({ } element, var how) && (how == Concern.Move ? moved : known).Add(message.EntityId))
                {
                    // The first concern of an id wins: a unit that is healed and later receives a
                    // harmful effect stays listed as Help. A step without a view fails the pattern
                    // before Add is called, so it doesn't use up the id for later steps.
                    concerned.Add((element, how, message));
                }
            }
        }
    }

    /// <summary>Whether the ability causes an attack. The attack has its own animation, but players want to know why it happens.</summary>
    protected bool BringsAttacks => HasAttack(RootGroup);

    /// <param name="by">The only attacker that counts; null for any.</param>
    protected static bool HasAttack(GroupMessage? group, EntityId? by = null)
    {
        // Needs a group that isn't null. The search goes depth first and stops at the first
        // attack.
        foreach (var message in group!.Messages)
        {
            if (message.Group is not { } inner) continue;
            // An Ability_Power group is judged by itself and never entered: it counts if its
            // source is an active ability and its unit is the wanted attacker. Without a wanted
            // attacker, the group's id is compared with itself and so matches. Damage groups are
            // skipped, and other groups are searched in turn.
            if (inner.Type == GroupType.Ability_Power
                ? (by ?? inner.EntityId) == inner.EntityId && EnumExt.TryParse(inner.Source, out ActiveAbilityType _)
                : inner.Type is not (GroupType.Damage or GroupType.TileDamage) && HasAttack(inner, by)) return true;
        }
        return false;
    }

    /// <summary>
    /// Sorts a step into a concern, or returns a null element if it doesn't matter to the player.
    /// The order of the cases counts, since the first match decides.
    /// </summary>
    private (IBoardElementView? Element, Concern How) FindConcerned(StepMessage step, GroupMessage group)
    {
        switch (step.Type)
        {
            // The element is the tile taken from the step, not the new unit, whereas GetConcerned
            // still remembers the id of the step.
            case StepType.AddUnit: return (Utils.Board.Tiles.GetTileFromMoveMessage(step), Concern.Arrival);
            case StepType.Revive or StepType.Resurrect: return (FindView(), Concern.Arrival);
            case StepType.HealInfo or StepType.RepairInfo or StepType.RestoreArmorInfo: return (FindView(), Concern.Help);
            // The tag holds the new total, not the difference, so it is compared with the shield
            // on display. From 2 to 5 is Help; from 5 to 2 falls through to the health case. A
            // step that raises the shield and lowers the health therefore counts as Help.
            case StepType.ChangeStats when step.Tags.TryGetValue(TagKey.UnitStats_RemainingShield, out var shield) && FindView() is AUnitView shielded && shield > shielded.Shield:
                return (shielded, Concern.Help);
            // A step that leaves the displayed health as it is doesn't match and ends in the
            // default case. With 10 on display, a new total of 12 is Help and 7 is Harm.
            case StepType.ChangeStats when step.Tags.TryGetValue(TagKey.UnitStats_RemainingHealth, out var health) && FindView() is AUnitView given && health != given.Health:
                return (given, health > given.Health ? Concern.Help : Concern.Harm);
            case StepType.DirectlyKillUnit or StepType.ChangeUnitOwner: return (FindView(), Concern.Harm);
            // RootGroup.EntityId is the acting unit, whose own movement isn't something it does to
            // others.
            case StepType.ChangePosition when step.EntityId != RootGroup.EntityId: return (FindView(), Concern.Move);
            // This case covers several step types, so it tests a condition instead of a constant.
            // The "is var effect" part always matches and only names the value for the lines
            // below.
            case var _ when BringsEffect(step) && Utils.Stream.Messages.GetEffectTypeFromMessage(group) is var effect && !StaticBattleRules.Effect.IsInvisible(effect):
                // Without a unit, the view can only matter as ground. It is listed if the effect
                // stays there or has a look of its own; otherwise the step is ignored. The step
                // with the turns is preferred for this check, and the current step stands in when
                // the group has none.
                if (FindView() is not AUnitView unit) return AbilityArt.StaysOnGround(group.GetStepMessage(StepType.UpdateEffectTurns) ?? step, effect) || AbilityVisualsCatalog.HasOwnLook(effect) ? (FindView(), Concern.Ground) : default;
                // An effect that isn't harmful by itself still counts as harm when it isn't shown
                // as a generic buff and goes to the other side. Without a caster the sides can't
                // be compared, so it counts as help.
                var isHarm = UnitStates.IsHarm(effect)
                    || !StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect) && Caster != null && unit.IsFriend != Caster.IsFriend;
                return (unit, isHarm ? Concern.Harm : Concern.Help);
            default: return default;
        }

        // Units come first and pending ones are skipped, so an id without a usable unit falls back
        // to a tile view, or to null.
        IBoardElementView? FindView() => (IBoardElementView?)Utils.Board.Units.Get(step.EntityId, skipPendingUnits: true) ?? Views.GetTileView(step.EntityId);
    }

    /// <summary>Whether the step brings the effect. Renewing it or raising its level counts as well.</summary>
    private static bool BringsEffect(StepMessage step) => step.Type is StepType.ReceiveEffect or StepType.UpdateEffect
        || step.Type == StepType.UpdateEffectLevel && step.Tags.TryGetValue(TagKey.Effect_PreviousLevel, out var previous) && step.Tags.GetValueOrDefault(TagKey.Effect_CurrentLevel) > previous;

    // Playing messages without waiting for their end

    public void ExecuteStepMessages(StepType[] stepTypes) => Utils.Flow.Execute.ExecuteMessagesInParallel(GetStepMessages(stepTypes));
    public void ExecuteStepMessages(StepType stepType, EntityId? entityId = null, Func<StepMessage, bool>? constraint = null) =>
        Utils.Flow.Execute.ExecuteMessagesInParallel(GetStepMessages(stepType, entityId, constraint));
    public void ExecuteGroupMessages(GroupType groupType, EntityId? entityId = null, Func<GroupMessage, bool>? constraint = null) =>
        Utils.Flow.Execute.ExecuteMessagesInParallel(GetGroupMessages(groupType, entityId, constraint));
    public void ExecuteRemoveUnitMessages() => ExecuteStepMessages([StepType.RemoveUnit, StepType.RemoveUnitFromTiles]);
    public void ExecuteChangeStatMessages(EntityId entityId) => ExecuteStepMessages(StepType.ChangeStats, entityId);
    /// <summary>
    /// Unlike the methods above, this plays the messages one after another, and the caller has to
    /// yield the result to wait for them. The messages are chosen at the time of the call, not when
    /// the waiting begins.
    /// </summary>
    public IEnumerator WaitForExecuteGroupMessages(Func<GroupMessage, bool> constraint) =>
        Utils.Flow.Execute.ExecuteAndWaitForMessagesInSequence(GetGroupMessages(constraint));

    /// <summary>
    /// The filter names what to leave out: messages for which it returns true are not played here.
    /// </summary>
    public void ExecuteMessagesExcept(IEnumerable<IMessage> messages, Func<IMessage, bool> filter)
    {
        // Loops over a copy, so that the loop stays valid if playing a message changes the
        // collection it came from.
        foreach (var message in messages.ToArray())
        {
            if (!filter(message)) ExecuteApart(message);
        }
    }

    /// <summary>
    /// The given message itself isn't played. If it doesn't occur in the sequence, all messages are
    /// played.
    /// </summary>
    public void ExecuteMessagesUntilMessage(IEnumerable<IMessage> messages, IMessage untilMessage)
    {
        foreach (var message in messages.TakeWhile(message => message != untilMessage).ToArray()) ExecuteApart(message);
    }

    public SequentialAction CreateSequentialAction(List<IMessage> messages, EntityId? lookingAtTargetId = null) =>
        Utils.Flow.Tools.CreateSequentialAction(messages, lookingAtTargetId);
    public IQueueableMessageHandler CreateQueueableMessageHandler(IMessage message, EntityId? lookAtId = null, EntityId? lookAwayFromId = null) =>
        Utils.Flow.Tools.CreateQueueableMessageHandler(message, lookAtId, lookAwayFromId);

    // Stat changes that were collected for units, and hits

    public void ShowRemainingStatChanges() => ShowRemainingStatChanges(HitTargets);
    /// <summary>
    /// Accepts null, because a hit target can be a tile for which no unit is found.
    /// </summary>
    public void ShowRemainingStatChanges(UnitView? unit) => unit?.DequeueFlyouts();

    public void ShowRemainingStatChanges(List<GroupMessage> hitTargets)
    {
        foreach (var target in hitTargets) ShowRemainingStatChanges(Utils.Board.Units.Get(target));
    }

    /// <summary>Shows the next hit of an attack. The first call hits the first target, and so on.</summary>
    public void HitNextTarget(
        SceneObject? toCreateOnHit = null, float delay = 0, bool groupFlyouts = false,
        AbilityVisualsUtils.CameraShake cameraShakeType = AbilityVisualsUtils.CameraShake.None, float cameraShakeMultiplier = 1, float hitScale = 1,
        CreateObjectPosition createObjectPosition = CreateObjectPosition.TargetBase, bool executeAllRemainingHits = false) => HitSpecificTarget(
            _nextTargetToHit < HitTargets.Count ? HitTargets[_nextTargetToHit++] : null, toCreateOnHit, delay, groupFlyouts, cameraShakeType,
            cameraShakeMultiplier, hitScale, createObjectPosition, executeAllRemainingHits);

    /// <summary>
    /// Starts the hit and returns without waiting for it. A null target, which HitNextTarget passes
    /// once all targets are used up, runs only the subclass's hook and ignores the other arguments,
    /// the delay included. With two targets, the third call of HitNextTarget ends up there.
    /// </summary>
    public void HitSpecificTarget(
        GroupMessage? target, SceneObject? toCreateOnHit = null, float delay = 0, bool groupFlyouts = false,
        AbilityVisualsUtils.CameraShake cameraShakeType = AbilityVisualsUtils.CameraShake.None, float cameraShakeMultiplier = 1, float hitScale = 1,
        CreateObjectPosition createObjectPosition = CreateObjectPosition.TargetBase, bool executeAllRemainingHits = false) => Run(
            target == null
                ? OnTargetHitEventInternal()
                : OnTargetHit(
                    target, toCreateOnHit, delay, groupFlyouts, cameraShakeType, cameraShakeMultiplier, hitScale, createObjectPosition, executeAllRemainingHits));

    /// <summary>
    /// Goes through the whole list instead of starting at _nextTargetToHit, and leaves that counter
    /// as it is. Finish calls this before the remaining messages are played.
    /// </summary>
    public void HitAllUnhitTargets(bool enqueueFlyout, SceneObject? toCreateOnHit = null) => HitAllUnhitTargets(HitTargets, enqueueFlyout, toCreateOnHit);

    public void HitAllUnhitTargets(List<GroupMessage> targets, bool enqueueFlyout, SceneObject? toCreateOnHit = null)
    {
        // These hits have no delay, no camera shake and no call of OnTargetHitInternal, unlike
        // those of HitSpecificTarget.
        foreach (var target in targets.ToArray()) Utils.Flow.Execute.HitTarget(target, toCreateOnHit, enqueueFlyout);
    }

    private IEnumerator OnTargetHit(
        GroupMessage target, SceneObject? toCreateOnHit, float delay, bool enqueueFlyout, AbilityVisualsUtils.CameraShake cameraShakeType,
        float cameraShakeMultiplier, float hitEffectScale, CreateObjectPosition createObjectPosition, bool executeAllRemainingHits)
    {
        // Remembers the use in which the hit began. Stop raises _execution and sets the task count
        // to 0; if a hit of the old use lowered it afterwards, it would become -1, and the loop in
        // ExecuteRoutine, which waits for exactly 0, could go on forever in the next use.
        var execution = _execution;
        _amountOfSeparateTasksRunning++;
        // The finally block lowers the count even if the hit throws, so that a failed hit doesn't
        // keep ExecuteRoutine waiting.
        try
        {
            if (delay > 0) yield return BattleTime.WaitForSeconds(delay);
            Utils.Flow.Execute.HitTarget(target, toCreateOnHit, enqueueFlyout, createObjectPosition, hitEffectScale, executeAllRemainingHits);
            Utils.Effects.Camera.PlayCameraShake(cameraShakeType, cameraShakeMultiplier);
            // Only units reach the subclass's hook; a hit tile ends here. The hook is part of the
            // counted task, so ExecuteRoutine waits for it as well.
            if (Utils.Board.Units.Get(target) is { } unit) yield return OnTargetHitInternal(unit, target);
        }
        finally
        {
            // A stopped visual has already reset its number of tasks.
            if (execution == _execution) _amountOfSeparateTasksRunning--;
        }
    }

    /// <summary>
    /// Plays one message by its kind: a group through a copy of its direct messages in sequence, a
    /// change of position as a displacement of the unit, and other steps in the usual way.
    /// </summary>
    private void ExecuteApart(IMessage message)
    {
        if (message.Group is { } group) Utils.Flow.Execute.ExecuteMessagesInSequence([.. group.Messages]);
        else if (message.Step is { Type: StepType.ChangePosition } step) Utils.Actions.Attack.DisplaceUnit(step);
        else Utils.Flow.Execute.ExecuteMessage(message);
    }

    /// <summary>
    /// The filter changes the list that is passed in, and the same list is returned. Callers must
    /// therefore pass a list that nobody else relies on.
    /// </summary>
    private List<GroupMessage> WithoutPassingEffects(List<GroupMessage> groups)
    {
        Utils.Stream.Messages.FilterOutGroupsWhichHaveAddAndRemoveOfSameEffect(groups);
        return groups;
    }

    private HashSet<UnitView> GetUnitViews(IEnumerable<EntityId> ids, bool skipPendingUnits = false) =>
        Present(ids, id => Utils.Board.Units.Get(id, skipPendingUnits));

    /// <summary>
    /// Compares the new total in each step with the value on display, so steps that would change
    /// nothing visible don't count. With 10 on display, a step to 10 is ignored and a step to 7
    /// adds the unit. Several such steps still give the unit once.
    /// </summary>
    private HashSet<UnitView> GetChangingUnits(TagKey tag, Func<UnitView, int> shown) =>
        [.. GetStepMessages(StepType.ChangeStats).Where(step => step.Tags.TryGetValue(tag, out var value) && Utils.Board.Units.Get(step.EntityId) is { } unit && shown(unit) != value)
            .Select(step => Utils.Board.Units.Get(step.EntityId)).OfType<UnitView>()];

    /// <summary>
    /// OfType drops the nulls of failed lookups, so callers get only views that exist, in a set
    /// without a guaranteed order.
    /// </summary>
    private static HashSet<T> Present<T>(IEnumerable<EntityId> ids, Func<EntityId, T?> find) where T : class => [.. ids.Select(find).OfType<T>()];
    private static bool Is(GroupMessage group, EffectType effectType) => EnumExt.TryParse(group.Source, out EffectType type) && type == effectType;
}
