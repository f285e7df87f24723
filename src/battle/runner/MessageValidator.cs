/*
 * Judges input messages by the visitor pattern and keeps a list of the suspicious ones. Listen
 * passes a message to Judge, whose Accept call leads to the Visit overload for its type; that
 * overload queries the state and the battle rules and calls Register for what it finds. Wrapper
 * messages go through Judge again with their content. Listen has to run before the message is
 * executed, because the checks read the live state given to the constructor.
 */
using System.Diagnostics.CodeAnalysis;

namespace KalnBattle;

public interface IMessageValidator : IMessageInputListener
{
    /// <summary>The invalid messages so far. This is the validator's own list.</summary>
    List<InvalidMessage> GetInvalidMessages();
}

/// <summary>Checks each message against the state before it, and collects those that an unmodified game would not send. The messages are executed all the same.</summary>
public class MessageValidator(IMatchState state, IBattleQuery query) : IMessageValidator, IInputMessageVisitor
{
    private readonly List<InvalidMessage> _invalidMessages = [];
    /// <summary>
    /// Position of the message being judged, counted from 0 and stored with each finding.
    /// </summary>
    private int _messageCount;

    public List<InvalidMessage> GetInvalidMessages() => _invalidMessages;

    public void Listen(IInputMessage message, IMatchState _, PlayerId? currentPlayerId)
    {
        Judge(message);
        // Counted after judging and only here, so a wrapper and its content share one position:
        // findings for the third message carry 2, however deeply it is wrapped.
        _messageCount++;
    }

    /// <summary>
    /// A null message, such as the content of an empty wrapper, is ignored without a finding.
    /// </summary>
    private void Judge(IInputMessage? message)
    {
        try
        {
            message?.Accept(this);
        }
        catch (Exception e)
        {
            // A check that throws becomes a finding itself, so malformed input does not stop the
            // battle. The Visit methods rely on this where they use the null-forgiving operator,
            // for example for a move without positions.
            Register(message!, new ExceptionInvalidMessageReason(e));
        }
    }

    public void Visit(MoveUnitMessage message)
    {
        var unit = state.Get(message.UnitId);
        if (!IsValidUnit(message, unit, "unitToMove") || !IsOfCurrentPlayer(message, unit, "unitToMove")) return;
        // Only the first position is checked, as the destination; the rest of the list is not
        // looked at.
        var to = message.UnitFeetPositions![0];
        CheckReach(message, unit, "unitToMove", state.GetTileAt(to.Column, to.Row)!);
    }

    public void Visit(EndTurnMessage message)
    {
        var player = state.GetCurrentPlayer().GetPlayerComponent();
        // Ending the turn is a finding when the computer is on turn or when there is no current
        // player component; in the latter case the reason carries a null id.
        if (player is null or { Type: PlayerType.AI }) Register(message, new SkipEnemyTurnInvalidMessageReason(player?.PlayerId));
    }

    public void Visit(ActiveAbilityMessage message)
    {
        var caster = state.Get(message.CasterId);
        if (!IsValidUnit(message, caster, "caster") || !IsOfCurrentPlayer(message, caster, "caster")) return;
        var abilityType = message.ActiveAbilityType;
        // An ability that the caster lacks gives null here and is reported in the same way as one
        // that can't be used now.
        if (caster.GetComponent<ActiveAbilityComponent>().GetOrNull(abilityType) is not { CanCurrentlyBeUsed: true })
        {
            Register(message, new AbilityCanNotBeUsedInvalidMessageReason(caster, abilityType));
            return;
        }
        var target = state.Get(message.TargetId);
        // Tiles are valid targets without being actors, so only other targets need the unit check.
        if (!target.IsTile() && !IsValidUnit(message, target, "target")) return;
        // For bosses the checks end here: caster, ability and existence of the target are
        // verified, the targeting rules are not.
        if (caster.IsBoss()) return;
        // The ability may redirect the chosen target, so the rules are applied to the redirected
        // one, which is also the one named in the finding.
        target = query.GetActiveAbilityImpl(abilityType).GetActualTarget(caster, target);
        var reason = query.GetInvalidTargetReason(caster, caster.GetMainTile(state), target, abilityType);
        if (reason.Type != TargetingRule.None) Register(message, new InvalidTargetInvalidMessageReason(caster, target, reason));
    }

    public void Visit(StartBattleMessage message)
    {
        if (state.IsMatchRunning()) Register(message, new StartMatchAfterMatchStartInvalidMessageReason());
    }

    public void Visit(AddUnitMessage message)
    {
        if (state.IsMatchRunning())
        {
            Register(message, new AddUnitAfterMatchStartInvalidMessageReason(message.UnitId));
            return;
        }
        int allowed = query.GetSpawnPointsForPlayer(message.PlayerId).Count;
        var player = state.GetPlayer(message.PlayerId)!;
        // Dead units still use up a place. The new unit is not yet in the state, hence the
        // comparison with "at least": with 3 spawn points, 2 existing units let another pass,
        // while 3 make it a finding.
        if (state.GetAllOriginalUnitsOfPlayer(player.Id, onlyAlive: false).Count >= allowed)
        {
            Register(message, new TooManyUnitsAddedInvalidMessageReason(message.UnitId, allowed));
        }
    }

    public void Visit(AddTileEffectMessage message)
    {
        // Before the match starts, tile effects may be added freely as part of the setup.
        if (state.IsMatchRunning()) RegisterCheat(message);
    }

    /// <summary>
    /// Findings name the inner message, not the wrapper.
    /// </summary>
    public void Visit(ExternalPlayerMessage message) => Judge(message.Message);
    public void Visit(StartingActionContainerMessage message) => Judge(message.Message);

    public void Visit(DestroyMachineMessage message) => RegisterCheat(message);
    public void Visit(RemoveTileEffectMessage message) => RegisterCheat(message);
    public void Visit(RemoveUnitMessage message) => RegisterCheat(message);
    public void Visit(KillUnitMessage message) => RegisterCheat(message);
    public void Visit(ResurrectUnitMessage message) => RegisterCheat(message);
    public void Visit(ModifyStatMessage message) => RegisterCheat(message);
    public void Visit(ResetActiveAbilityMessage message) => RegisterCheat(message);
    public void Visit(TestContainerMessage message) => RegisterCheat(message);
    public void Visit(CheatReinforcementMessage message) => RegisterCheat(message);
    public void Visit(CheatMoveUnitMessage message) => RegisterCheat(message);
    public void Visit(CheatTransformUnitRarityMessage message) => RegisterCheat(message);

    // Messages that are not checked
    public void Visit(StartTurnMessage message) { }
    public void Visit(AbilityDamageMessage message) { }
    public void Visit(DirectDamageMessage message) { }
    public void Visit(MachineDamageMessage message) { }
    public void Visit(FleeMessage message) { }
    public void Visit(SurrenderMessage message) { }
    public void Visit(PickUnitMessage message) { }
    public void Visit(AiContainerMessage message) { }
    public void Visit(AddUnitBonusMessage message) { }
    public void Visit(AddMachineMessage message) { }
    public void Visit(SetAmmoMessage message) { }
    public void Visit(SkipToNextWaveMessage message) { }
    public void Visit(RerollDraftOptionMessage message) { }
    public void Visit(FinishUnitTurnMessage message) { }

    private bool IsValidUnit(IInputMessage message, [NotNullWhen(true)] IEntity? unit, string role)
    {
        // The attribute on the parameter lets callers use the unit without a null check after a
        // true result. For a null unit the finding carries NO_ENTITY, as there is no id to read.
        if (unit.IsActor()) return true;
        Register(message, new UnitDoesNotExistInvalidMessageReason(unit?.Id ?? EntityId.NO_ENTITY, role));
        return false;
    }

    private bool IsOfCurrentPlayer(IInputMessage message, IEntity unit, string role)
    {
        var player = state.GetCurrentPlayer();
        if (player != null && unit.GetCurrentOwnerEntityId() == player.Id) return true;
        // Between turns no unit can pass this check, and the environment player is named as the
        // active one because the reason needs a player id.
        player ??= state.GetPlayerOfType(PlayerType.Environment);
        Register(message, new UnitOfInactivePlayerInvalidMessageReason(unit, role, player.GetPlayerComponent()!.PlayerId));
        return false;
    }

    private void CheckReach(IInputMessage message, IEntity unit, string role, IEntity tile)
    {
        // Staying on its own main tile is accepted without asking for the movement range, and
        // bosses are exempt from the range altogether.
        if (unit.IsBoss() || tile.Equals(unit.GetMainTile(state)) || query.IsInMovementRange(unit, tile)) return;
        Register(message, new UnreachableInvalidMessageReason(unit, role, tile));
    }

    private void RegisterCheat(IInputMessage message) => Register(message, new CheatInvalidMessageReason());

    private void Register(IInputMessage message, IInvalidMessageReason reason) => _invalidMessages.Add(new(_messageCount, message, reason));
}
