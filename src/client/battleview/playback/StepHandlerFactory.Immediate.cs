/*
 * Maps step types to handlers that pass the step to one method or lambda. CreateQueueableHandler
 * comes here for the types it has no case for, and registers the observer on what it gets back.
 * The methods take their values from the step's tags and hand them to the views, the HUD, the
 * match view or the game mode. Where they look up a view and get null, they skip the step or log
 * an error, so that playback can go on.
 */
using KalnBattle;
using KalnCore;

namespace KalnClient;

// Steps that are shown with a single call. The stream doesn't wait for their animations.
public sealed partial class StepHandlerFactory
{
    /// <summary>
    /// The types that share EmptyStepHandler show nothing here on purpose. Without their own case
    /// they would reach the fallback, which logs an error for a type it doesn't know.
    /// </summary>
    private AStepHandlerBase CreateImmediateHandler(StepType stepType) => stepType switch
    {
        StepType.UnitDamaged => new StepHandler("DamageInfoStepHandler", ShowDamage),
        StepType.MachineHit => new StepHandler("MachineHitStepHandler", ShowMachineHit),
        StepType.HealInfo => new StepHandler("HealInfoStepHandler", ShowHeal),
        StepType.RepairInfo => new StepHandler("RepairInfoStepHandler", step => View(step)?.Repair(step, false, false, Members(step))),
        StepType.RestoreArmorInfo => new StepHandler("RestoreArmorInfoStepHandler", step => View(step)?.RestoreArmor(step, false, true, false)),
        StepType.ChangeStats => new StepHandler("ChangeStatsStepHandler", step => _views.GetActor(step.EntityId)?.UpdateStats(step.Tags, step.Number)),
        StepType.ChangeAbility => new StepHandler("ChangeAbilityStepHandler", ChangeAbility),
        StepType.DirectlyKillUnit => new StepHandler(
            "DirectlyKillUnitStepHandler", step => _views.GetUnitView(step.EntityId, "DirectlyKillUnitStepHandler")?.PlayDead()),
        StepType.RemoveUnitFromTiles => new StepHandler(
            "RemoveUnitFromTilesStepHandler", step => View(step)?.RemoveFromTiles(step.Tags[TagKey.Clear_Unit_Tiles] == 1)),
        StepType.Revive => new StepHandler("ReviveStepHandler", Revive),
        StepType.TerritoryCapture => new StepHandler("TerritoryCaptureStepHandler", ShowTerritoryCapture),
        StepType.AddVictoryPoints => new StepHandler("AddVictoryPointsStepHandler", ShowVictoryPoints),
        StepType.RemoveVictoryPoints => new StepHandler("RemoveVictoryPointsStepHandler", ShowVictoryPoints),
        StepType.UpdateAbilityModification => new StepHandler("UpdateAbilityModificationStepHandler", UpdateAbilityModification),
        StepType.TransferDamage => new StepHandler("TransferDamageStepHandler", CheckTransferredDamage),
        StepType.ChangeUnitOwner => new StepHandler("ChangeUnitOwnerStepHandler", ChangeOwner),
        StepType.UnitFled => new StepHandler("UnitFledStepHandler", step => View(step)?.ShowFledFlyout()),
        StepType.RotateUnit => new StepHandler("RotateUnitStepHandler", Rotate),
        StepType.SpendAmmo => new StepHandler("SpendAmmoStepHandler", SpendAmmo),
        StepType.ChangePlayerReinforcement => new StepHandler("ChangePlayerReinforcementStepHandler", ShowReinforcementPoints),
        StepType.ChangeUnitConfig => new StepHandler("ChangeUnitConfigStepHandler", ChangeUnitConfig),
        StepType.AddScore => new StepHandler("AddScoreStepHandler", AddScore),
        StepType.SetTempPlayer => new StepHandler("SetTempPlayerStepHandler", SetTemporaryPlayer),
        StepType.ResetTempPlayer => new StepHandler("ResetTempPlayerStepHandler", SetTemporaryPlayer),
        StepType.AddReinforcementShield => new StepHandler("AddReinforcementShieldStepHandler", _ => _hud.HandleReinforcementShieldsChange()),
        StepType.AttackTile or StepType.LootInfo or StepType.Info or StepType.OverrideMovementTarget or StepType.ChangeResurrectDraftingPoints =>
            new EmptyStepHandler(),
        _ => CreateFallbackHandler(stepType),
    };

    /// <summary>
    /// Null if the entity has no unit view, so callers have to check the result or use a
    /// conditional call.
    /// </summary>
    private UnitView? View(StepMessage step) => _views.GetUnitView(step.EntityId);
    /// <summary>
    /// A step without the tag counts as 0 members instead of failing.
    /// </summary>
    private static int Members(StepMessage step) => step.Tags.GetValueOrDefault(TagKey.UnitStats_NumberOfMembers);

    /// <summary>
    /// The flag isBattleOver lets a reader of the log tell a view missing in mid-battle from one
    /// missing after the end.
    /// </summary>
    private void ReportMissingView(string message, StepMessage step) =>
        _logger.Log(
            message, LogTopic.BattleVisuals, LogLevel.Error, StackDict.New("entityId", step.EntityId, "isBattleOver", _views.IsBattleOver()));

    private void ShowDamage(StepMessage step)
    {
        if (View(step) is { } view) view.GetHit(step, false, true, false, GetAttackerPosition(step));
        else ReportMissingView("DamageInfoStepHandler.ExecuteInternal: cannot find unitView", step);
    }

    /// <summary>
    /// Machines are looked up separately from units, but the attacker's position still comes from a
    /// unit view.
    /// </summary>
    private void ShowMachineHit(StepMessage step)
    {
        if (_views.GetMachineView(step.EntityId) is { } view) view.GetHit(step, false, true, false, GetAttackerPosition(step));
        else ReportMissingView("MachineDamageInfoStepHandler.ExecuteInternal: cannot find MachineView", step);
    }

    /// <summary>The position of the attacker, who owns the group around the group of the hit; null if he has no view.</summary>
    private Vector3? GetAttackerPosition(StepMessage step) =>
        step.Parent?.Parent is { } attack ? _views.GetUnitView(attack.EntityId)?.Position : null;

    private void ShowHeal(StepMessage step)
    {
        if (View(step) is { } view) view.Heal(step, false, true, false, Members(step));
        else ReportMissingView("HealInfoStepHandler.ExecuteInternal: cannot find unitView", step);
    }

    /// <summary>
    /// Draws nothing: it only checks that the unit has a view, and logs an error if not.
    /// </summary>
    private void CheckTransferredDamage(StepMessage step)
    {
        if (View(step) == null) ReportMissingView("TransferDamageStepHandler.ExecuteInternal: cannot find unitView", step);
    }

    /// <summary>
    /// The active and the triggered ability are handled independently, so a step may carry either,
    /// both or neither. For the active one each optional tag changes a single property, and a
    /// missing tag leaves that property as it was.
    /// </summary>
    private void ChangeAbility(StepMessage step)
    {
        if (_views.GetActor(step.EntityId) is not { } view) return;
        view.MarkAsChanged();
        var tags = step.Tags;
        if (tags.TryGetValue(TagKey.UnitStats_ActiveAbility_Id, out int id))
        {
            var type = (ActiveAbilityType)id;
            // Adding comes before the updates below, because they address the ability by its type
            // and one step may both add it and set its state. A level needs the multiplier tag
            // beside it, since the indexer throws on a missing key; the ammo cost may be absent.
            if (tags.TryGetValue(TagKey.UnitStats_ActiveAbility_Level, out int level))
            {
                view.AddActiveAbility(
                    type, new(level, tags[TagKey.UnitStats_ActiveAbility_VariableMultiplierPercentage]),
                    Optional(tags, TagKey.UnitStats_TriggeredAbility_AmmoCost));
            }
            // In these flags 1 means true and another value false. With CanStillBeUsed = 0 the
            // ability is marked as used up, while without the tag nothing is called.
            if (tags.TryGetValue(TagKey.UnitStats_ActiveAbility_CanStillBeUsed, out int usable)) view.UpdateActiveAbilityUsed(type, usable == 1);
            if (tags.TryGetValue(TagKey.UnitStats_ActiveAbility_RemainingCooldownTurns, out int turns)) view.UpdateActiveAbilityCooldownTurns(type, turns);
            if (tags.TryGetValue(TagKey.UnitStats_ActiveAbility_IsDisabled, out int disabled)) view.UpdateActiveAbilityDisabled(type, disabled == 1);
            if (tags.TryGetValue(TagKey.UnitStats_ActiveAbility_Blocked, out int blocked))
            {
                // The reason is read only when blocking, so a step that unblocks doesn't need to
                // carry it.
                if (blocked == 1) view.BlockAbility(type, (EffectType)tags[TagKey.UnitStats_ActiveAbility_Blocked_ReasonEffectType]);
                else view.UnblockAbility(type);
            }
            if (tags.TryGetValue(TagKey.UnitStats_TriggeredAbility_EnoughAmmo, out int enough)) view.UpdateActiveAbilityHasEnoughAmmo(type, enough == 1);
        }
        if (tags.TryGetValue(TagKey.UnitStats_TriggeredAbility_Id, out int passiveId))
        {
            var type = (TriggeredAbilityType)passiveId;
            // Level and multiplier are both required once a triggered ability is named, unlike the
            // optional tags of the active one.
            view.UpdatePassiveAbility(
                type, new(tags[TagKey.UnitStats_TriggeredAbility_Level], tags[TagKey.UnitStats_TriggeredAbility_VariableMultiplierPercentage]),
                _battleQuery.GetAbilityConfig(type));
        }
    }

    /// <summary>
    /// Returns null rather than 0 for a missing tag, so that a cost of 0 or wave index 0 stays
    /// different from "not given".
    /// </summary>
    private static int? Optional(OrderedDictionary<TagKey, int> tags, TagKey key) => tags.TryGetValue(key, out int value) ? value : null;

    private void Revive(StepMessage step)
    {
        if (_views.GetUnitView(step.EntityId, "ReviveStepHandler") is not { } view)
        {
            ReportMissingView("ReviveStepHandler.ExecuteInternal: cannot find unitView", step);
            return;
        }
        // The first foot tile decides whether the step moves the unit; without it the unit stays
        // where it is. Placing comes before the animation, so that this plays on the new tiles.
        if (step.Tags.ContainsKey(TagKey.Unit_Foot_Tile_Id_1)) view.Place(_views.GetTileViews(step.ParseUnitFeetTileIds()), null);
        view.PlayPreventDying();
    }

    private void ShowTerritoryCapture(StepMessage step)
    {
        // The step's entity is the tile, so the capturing side has to come from the player and
        // team tags.
        var isFriend = _views.IsPlayerFriendOfDeviceOwner((PlayerId)step.Tags[TagKey.Player_Id], (TeamId)step.Tags[TagKey.Team_Index]);
        _views.GetTileView(step.EntityId)?.ShowTerritoryEffect(isFriend ? TerritoryEffectState.Player : TerritoryEffectState.Enemy);
    }

    /// <summary>
    /// Serves both adding and removing points. The amount goes to the HUD as the tag gives it, with
    /// no sign applied here.
    /// </summary>
    private void ShowVictoryPoints(StepMessage step) =>
        _hud.HandleVictoryPointChanged((PlayerId)step.Tags[TagKey.Player_Id], step.Tags[TagKey.VictoryPointAmount]);

    private void UpdateAbilityModification(StepMessage step)
    {
        // Modifications of abilities that aren't active end here without touching the view.
        if (step.Tags[TagKey.Is_Active_Ability] != 1) return;
        View(step)?.UpdateActiveAbilityModification(new(step.Tags[TagKey.AbilityVarOrConst]), step.Tags[TagKey.AbilityVariableAmount]);
    }

    private void ChangeOwner(StepMessage step)
    {
        if (View(step) is not { } view)
        {
            _logger.Log(
                "UnitView null in ChangeUnitOwnerStepHandler", LogTopic.BattleVisuals, LogLevel.Error, StackDict.New("EntityId", step.EntityId));
            return;
        }
        var owner = (EntityId)step.Tags[TagKey.Unit_Owner_Id];
        // Friendliness is looked up for the new owner, so the view gets both facts in one call and
        // they can't disagree.
        view.ChangeOwner(owner, _views.GetPlayerInfo(owner).IsFriend);
    }

    private void Rotate(StepMessage step)
    {
        // A step without a direction leaves the unit's rotation unchanged.
        if (step.Tags.TryGetValue(TagKey.Direction, out int direction)) View(step)?.SetRotation(((Edge)direction).ToRotation());
    }

    private void SpendAmmo(StepMessage step)
    {
        // Only ammo spent by the device owner's side is deducted. A step without a player is
        // ignored, and one without an amount deducts 0.
        if (step.Tags.TryGetValue(TagKey.Player_Id, out int player) && _views.IsPlayerFriendOfDeviceOwner((PlayerId)player))
        {
            _gameModeSource.UseMunitions(step.Tags.GetValueOrDefault(TagKey.SpentAmmo));
        }
    }

    private void ShowReinforcementPoints(StepMessage step)
    {
        // The step's entity is a player here, not a unit; changes for other players don't reach
        // the HUD.
        if (step.EntityId == _battleQuery.PlayerIdOfHumanOnThisDevice()) _hud.HandleReinforcementPointsChange(step.Tags[TagKey.ReinforcementPoints]);
    }

    private void ChangeUnitConfig(StepMessage step)
    {
        if (_views.GetActor(step.EntityId) is not { } view) return;
        // The entity data is renewed first, because the model is then chosen by the unit id and
        // enemy flag read from the view.
        view.InitEntityData(_battleQuery.GetEntity(step.EntityId));
        view.UpdateModel(_gameModeSource.GetUnitModel(view.UnitId, view.IsPvpEnemyUnit));
        view.MarkAsChanged();
    }

    private void AddScore(StepMessage step)
    {
        var tags = step.Tags;
        var player = (PlayerId)tags[TagKey.Player_Id];
        var total = tags[TagKey.Score_Points_Total];
        // The total is absolute and replaces the old score, so nothing is summed up here. With a
        // total of 120 and 20 added, the match view is set to 120 and the 20 goes only to the HUD.
        _matchView.SetScore(player, total);
        _hud.HandleScoreChanged(
            player, total, tags[TagKey.Score_Points_Added], (ScoreEventType)tags[TagKey.Score_Event_Type],
            (EntityId?)Optional(tags, TagKey.Score_UnitSource), Optional(tags, TagKey.Score_Wave_Index), tags[TagKey.Score_Points_Added_Secondary]);
    }

    /// <summary>
    /// Serves both setting and resetting. The step names the player who is current afterwards, so
    /// no earlier player has to be remembered for the reset.
    /// </summary>
    private void SetTemporaryPlayer(StepMessage step)
    {
        var player = (EntityId)step.Tags[TagKey.Match_CurrentPlayerId];
        var isHuman = _views.IsPlayerHumanControlled(player);
        _matchView.SetCurrentPlayer(player, isHuman, _views.IsPlayerEnvironment(player), _views.IsPlayerAlliedToHuman(player));
        // Follows the match view's update, so that the input state starts when the current player
        // is already the new one.
        _unitSelectionFsm.StartTurn(isHuman, _views.UseSyncPvpEnemyTurnInputState);
    }
}
