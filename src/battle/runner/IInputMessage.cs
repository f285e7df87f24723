/*
 * Lets an executor act on the concrete type of a message without type checks: it passes itself to
 * Accept as an IInputMessageVisitor, and the message calls back the Visit overload for its own
 * class. A new message type therefore needs an overload here and, to be read from JSON, an entry
 * in the table of InputMessageConverter.
 */
using Newtonsoft.Json;

namespace KalnBattle;

/// <summary>A message that changes a battle from outside. Recordings and live matches exchange messages as JSON.</summary>
[JsonConverter(typeof(InputMessageConverter))]
public interface IInputMessage
{
    /// <summary>The name of the message type in JSON.</summary>
    string Name { get; }

    /// <summary>
    /// Containers arrive as containers: a visitor has to pass itself on to the inner message to
    /// reach it.
    /// </summary>
    void Accept(IInputMessageVisitor visitor);
}

/// <summary>
/// An added overload must be implemented by each visitor before the code compiles again.
/// EmptyMessage is known to the converter but has no overload.
/// </summary>
public interface IInputMessageVisitor
{
    void Visit(AddUnitMessage message);
    void Visit(RemoveUnitMessage message);
    void Visit(MoveUnitMessage message);
    void Visit(PickUnitMessage message);
    void Visit(StartBattleMessage message);
    void Visit(EndTurnMessage message);
    void Visit(StartTurnMessage message);
    void Visit(SurrenderMessage message);
    void Visit(ActiveAbilityMessage message);
    void Visit(AbilityDamageMessage message);
    void Visit(DirectDamageMessage message);
    void Visit(MachineDamageMessage message);
    void Visit(FleeMessage message);
    void Visit(FinishUnitTurnMessage message);
    void Visit(AddTileEffectMessage message);
    void Visit(RemoveTileEffectMessage message);
    void Visit(KillUnitMessage message);
    void Visit(ResurrectUnitMessage message);
    void Visit(ModifyStatMessage message);
    void Visit(ResetActiveAbilityMessage message);
    void Visit(TestContainerMessage message);
    void Visit(AiContainerMessage message);
    void Visit(ExternalPlayerMessage message);
    void Visit(StartingActionContainerMessage message);
    void Visit(AddUnitBonusMessage message);
    void Visit(AddMachineMessage message);
    void Visit(DestroyMachineMessage message);
    void Visit(SetAmmoMessage message);
    void Visit(SkipToNextWaveMessage message);
    void Visit(RerollDraftOptionMessage message);
    void Visit(CheatReinforcementMessage message);
    void Visit(CheatMoveUnitMessage message);
    void Visit(CheatTransformUnitRarityMessage message);
}
