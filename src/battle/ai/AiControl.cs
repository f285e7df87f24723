/*
 * Plays the turns of players for whom a strategy decides, and carries out single actions that are
 * forced on units. RunTurn is a coroutine: its caller steps it while the strategy from GetAi plans
 * a list of messages, which are then applied one by one. The Execute methods plan and apply in one
 * go through Run, with the computer's tactics or strategy, whoever owns the unit. Both ways drop
 * cached answers before they plan. Init must come first, because it sets the fields that planning
 * and applying use.
 */
using System.Collections;

namespace KalnBattle.AI;

/// <inheritdoc/>
public sealed class AiControl : IAiControl
{
    private readonly List<IAiInputMessageListener> _inputMessageListeners = [];
    private IAiQuery _aiQuery = null!;
    /// <summary>
    /// Stays the plain strategy even when Init wraps _computerStrategy in the random one, so
    /// ExecuteFor, Forget and the logger methods bypass the randomness.
    /// </summary>
    private DefaultPlayerStrategy _defaultPlayerAiStrategy = null!;
    private IAiPlayerStrategy _computerStrategy = null!, _humanAiStrategy = null!;
    private readonly IAiPlayerStrategy _environmentAIPlayerStrategy = new EnvironmentPlayerStrategy();
    private IInputMessageProcessor _inputProcessor = null!;
    private IKalnRunner _kalnRunner = null!;
    private ICacheInvalidator _cacheInvalidator = null!;
    private IMatchState _state = null!;

    public void Init(
        IKalnRunner kalnRunner, IInputMessageProcessor inputProcessor, AiServices computer, AiServices humanAi, ICacheInvalidator cacheInvalidator,
        bool disableActiveAbilities, bool configurationRandomizeAiInput)
    {
        _inputProcessor = inputProcessor;
        _kalnRunner = kalnRunner;
        _cacheInvalidator = cacheInvalidator;
        // Turn checks and GetAi read this one state for every player, so humanAi has to belong to
        // the same match as computer.
        _state = computer.State;
        _aiQuery = new AiQuery(computer, disableActiveAbilities);
        _defaultPlayerAiStrategy = new(computer, _aiQuery);
        _computerStrategy = _defaultPlayerAiStrategy;
        _humanAiStrategy = new DefaultPlayerStrategy(humanAi, new AiQuery(humanAi, disableActiveAbilities));
        if (!configurationRandomizeAiInput) return;
        _computerStrategy = new WithSomeRandomnessStrategy(_computerStrategy, computer);
        _humanAiStrategy = new WithSomeRandomnessStrategy(_humanAiStrategy, humanAi);
    }

    /// <summary>
    /// The turn is checked at the call itself, but the body of RunTurn starts only when the caller
    /// first steps the enumerator.
    /// </summary>
    public IEnumerator RunComputerActionsForPlayer(EntityId playerEntityId) =>
        _state.GetCurrentPlayerEntityId() == playerEntityId ? RunTurn(_state.Get(playerEntityId)!) : EmptyEnumerator.Instance;

    private IEnumerator RunTurn(IEntity player)
    {
        var type = player.GetComponent<PlayerComponent>().Type;
        var strategy = GetAi(player.Id);
        strategy.BeginTurn();
        while (IsPlayersTurn(player))
        {
            // Remembered for the whole plan, because the current player alone does not show that a
            // new turn has begun.
            var turnIndex = TurnIndexOf(player);
            // The latest message has changed the battle, so cached answers may be out of date.
            _cacheInvalidator.Invalidate();
            List<IInputMessage>? messages = null;
            using var steps = strategy.CalculateNextActionForPlayer(player);
            while (steps.MoveNext())
            {
                // Each step replaces the list, so only the last value is carried out. The null
                // returned to the caller lets it spread a long search over time.
                messages = steps.Current;
                yield return null;
            }
            yield return ComputerStep.Decided;
            foreach (var message in messages ?? [])
            {
                // A message can end the turn or the match, which makes the rest of the plan stale.
                // If the plan was made in turn 3 and its first message leads to the same player's
                // turn 4, the player still matches but 4 differs from 3, so the remaining messages
                // are dropped and the routine ends.
                if (!IsPlayersTurn(player) || TurnIndexOf(player) != turnIndex) yield break;
                if (type is PlayerType.Human or PlayerType.HumanAI) ApplyHumanAiMessage(message);
                else ApplyAiMessage(message);
                // For a plan of three messages the caller receives Acting, Acting and then null.
                yield return message == messages![^1] ? null : ComputerStep.Acting;
            }
        }
    }

    public void ExecuteMovementFor(IEntity unit, int? overrideRange, UtilityDefinition? overrideTileUtility) =>
        ApplyAiMessages(Run(GetUnitTactic(unit).CalculateMovementForUnit(unit, overrideRange, overrideTileUtility)));

    public void ExecuteAbilityActionFor(
        IEntity unit, ActiveAbilityType abilityType, bool allowOnlyMove, int? overrideRange, UtilityDefinition? customUtility) =>
        ApplyAiMessages(Run(GetUnitTactic(unit).CalculateAbilityActionForUnit(unit, abilityType, allowOnlyMove, overrideRange, customUtility)));

    /// <summary>The listeners are not told about these messages, because the action is a part of the ability that moves the unit.</summary>
    public void ExecuteAbilityActionFor(IEntity unit, ActiveAbilityType abilityType, List<IEntity> movementTiles)
    {
        // The messages go to the processor without an AiContainerMessage around them. Run drops
        // the cache only before planning, so it is dropped again before each message, since the
        // one before has changed the battle.
        foreach (var message in Run(GetUnitTactic(unit).CalculateAbilityActionForUnit(unit, abilityType, movementTiles)) ?? [])
        {
            _cacheInvalidator.Invalidate();
            _inputProcessor.Apply(message);
        }
    }

    public void ExecuteFor(IEntity unit) => ApplyAiMessages(Run(_defaultPlayerAiStrategy.CalculateNextActionForUnit(unit)));

    /// <summary>
    /// Works in rounds: each plan is applied in full before the next is made from the resulting
    /// battle, until a plan is null or empty.
    /// </summary>
    public void ExecuteFor(List<IEntity> units)
    {
        while (Run(_defaultPlayerAiStrategy.CalculateNextActionForUnitGroup(units)) is { Count: > 0 } messages) ApplyAiMessages(messages);
    }

    public void Forget() => _defaultPlayerAiStrategy.BeginTurn();
    public void RegisterLogger(IAILogger logger) => _defaultPlayerAiStrategy.RegisterLogger(logger);
    public void UnregisterLogger(IAILogger aiLogger) => _defaultPlayerAiStrategy.UnregisterLogger(aiLogger);
    public void RegisterAiInputMessageListener(IAiInputMessageListener listener) => _inputMessageListeners.Add(listener);

    /// <summary>The strategy that decides for the player; the computer's strategy when the player is null or unknown.</summary>
    public IAiPlayerStrategy GetAi(EntityId? playerId) => (playerId is { } id ? _state.Get(id)?.GetPlayerComponent()?.Type : null) switch
    {
        // A human player can let the computer play for a while, too.
        PlayerType.Human or PlayerType.HumanAI => _humanAiStrategy,
        PlayerType.Environment => _environmentAIPlayerStrategy,
        _ => _computerStrategy,
    };

    private IAiUnitTactic GetUnitTactic(IEntity unit) => _aiQuery.GetUnitTacticForUnit(unit);

    /// <summary>
    /// A finished match is nobody's turn, even if the state still names a current player; this is
    /// what ends RunTurn after the deciding blow.
    /// </summary>
    private bool IsPlayersTurn(IEntity player) => !_state.IsMatchFinished() && _state.GetCurrentPlayerEntityId() == player.Id;
    private int TurnIndexOf(IEntity player) => _state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player.Id);

    /// <summary>Forced actions start in the middle of a message, when cached answers are already out of date.</summary>
    private List<IInputMessage>? Run(IEnumerator<List<IInputMessage>?> routine)
    {
        _cacheInvalidator.Invalidate();
        List<IInputMessage>? messages = null;
        // Steps the search to its end without a pause and keeps the last value; the result is null
        // if there was none.
        using (routine)
            while (routine.MoveNext()) messages = routine.Current;
        return messages;
    }

    private void ApplyAiMessages(List<IInputMessage>? messages)
    {
        foreach (var message in messages ?? []) ApplyAiMessage(message);
    }

    private void ApplyAiMessage(IInputMessage message)
    {
        // Listeners hear of the message before it is applied, so they still see the battle that it
        // was planned for.
        Tell(message);
        _inputProcessor.Apply(new AiContainerMessage(message));
    }

    /// <summary>Applies the message like one that the human player has entered, so that it is recorded.</summary>
    private void ApplyHumanAiMessage(IInputMessage message)
    {
        Tell(message);
        _kalnRunner.Apply(message);
    }

    private void Tell(IInputMessage message)
    {
        foreach (var listener in _inputMessageListeners) listener.Listen(message);
    }
}
