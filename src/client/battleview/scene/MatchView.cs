/*
 * Holds what the interface may ask about the shown match: whose turn it is, how many turns have
 * begun, the scores, whether the board is covered and the scale for fixed armor. The longer
 * SetCurrentPlayer records a turn and goes through the shorter one, which only swaps the player
 * and his flags. SetCurrentDraftingPlayer adds a drafting player until the next change of player.
 * MarkMatchAsStarted runs the callbacks collected by RegisterOnMatchStarted.
 */
using KalnBattle;

namespace KalnClient;

/// <summary>The state of the match as it has been shown. The simulation may be ahead.</summary>
public interface IMatchView
{
    EntityId CurrentPlayerId { get; }
    EntityId? CurrentDraftingPlayerId { get; }
    int AmountOfTurnsStartedByCurrentPlayer { get; }
    bool HasMatchStarted { get; }
    bool IsCurrentPlayerHumanControlled { get; }
    bool IsCurrentPlayerEnvironment { get; }
    bool IsCurrentPlayerAlliedToHumanPlayer { get; }

    /// <summary>Whether something covers the board, so that the visuals of abilities have to wait.</summary>
    bool IsMatchObscured { get; }
    int AmountOfTurnsStartedByPlayer(EntityId playerId);
    int GetFixedArmorScaleValue();
    void UpdateMaxFixedArmorInBattle(int value);
    void RegisterOnMatchStarted(Action callback);

    /// <summary>Marks the board as covered. Each call needs its own <see cref="ResetObscured"/>.</summary>
    void SetObscured();
    void ResetObscured();
    void SetScore(PlayerId playerId, int score);

    /// <summary>The number of turns of all players together.</summary>
    int AmountOfTurnsTotal { get; }
}

/// <inheritdoc/>
public sealed class MatchView(int maxFixedArmorInPlayerCollection) : IMatchView
{
    private readonly int _maxFixedArmorInPlayerCollection = maxFixedArmorInPlayerCollection;
    private readonly List<Action> _onMatchHasStarted = [];
    private readonly List<EntityId> _allPlayerIdsExcludingEnvironment = [];
    /// <summary>
    /// Players without an entry have started no turn, so lookups fall back to 0.
    /// </summary>
    private readonly Dictionary<EntityId, int> _amountOfTurnsStartedByPlayer = [];
    private readonly Dictionary<PlayerId, int> _scoreByPlayer = [];
    /// <summary>
    /// A counter and not a flag, because covers can overlap: after two SetObscured and one
    /// ResetObscured it is 1, and the board still counts as covered.
    /// </summary>
    private int _matchObscuredCounter;
    private int _maxFixedArmorInBattle;

    public EntityId CurrentPlayerId { get; private set; }
    public EntityId? CurrentDraftingPlayerId { get; private set; }
    public int AmountOfTurnsStartedByCurrentPlayer { get; private set; }
    public int AmountOfTurnsTotal { get; private set; }
    public bool HasMatchStarted { get; private set; }
    public bool IsCurrentPlayerHumanControlled { get; private set; }
    public bool IsCurrentPlayerEnvironment { get; private set; }
    public bool IsCurrentPlayerAlliedToHumanPlayer { get; private set; }
    public bool IsMatchObscured => _matchObscuredCounter > 0;

    public IReadOnlyList<EntityId> AllPlayerIdsExcludingEnvironment => _allPlayerIdsExcludingEnvironment;
    public IReadOnlyDictionary<PlayerId, int> ScoreByPlayer => _scoreByPlayer;

    public void SetCurrentPlayer(
        EntityId playerId, int amountOfTurnsStartedByPlayer, bool isCurrentPlayerHumanControlled, bool isCurrentPlayerEnvironment,
        bool isCurrentPlayerAlliedToHumanPlayer)
    {
        SetCurrentPlayer(playerId, isCurrentPlayerHumanControlled, isCurrentPlayerEnvironment, isCurrentPlayerAlliedToHumanPlayer);
        // Overwrites the player's number instead of adding to it, so a repeated call with the same
        // number doesn't count the turn twice.
        AmountOfTurnsStartedByCurrentPlayer = _amountOfTurnsStartedByPlayer[playerId] = amountOfTurnsStartedByPlayer;
        // Has to follow the line above, since it sums the stored numbers. With 3 turns for one
        // player and 2 for another the total is 5.
        AmountOfTurnsTotal = _amountOfTurnsStartedByPlayer.Values.Sum();
    }

    /// <summary>Sets the current player for a while, without counting a turn.</summary>
    public void SetCurrentPlayer(
        EntityId playerId, bool isCurrentPlayerHumanControlled, bool isCurrentPlayerEnvironment, bool isCurrentPlayerAlliedToHumanPlayer)
    {
        CurrentPlayerId = playerId;
        // Ends any draft, so SetCurrentDraftingPlayer has to be called after this method and not
        // before it.
        CurrentDraftingPlayerId = null;
        IsCurrentPlayerHumanControlled = isCurrentPlayerHumanControlled;
        IsCurrentPlayerEnvironment = isCurrentPlayerEnvironment;
        IsCurrentPlayerAlliedToHumanPlayer = isCurrentPlayerAlliedToHumanPlayer;
    }

    public void SetCurrentDraftingPlayer(EntityId playerId) => CurrentDraftingPlayerId = playerId;

    public void AddPlayer(EntityId playerId, PlayerComponent? playerComponent)
    {
        // A player without a component is added too, because null differs from Environment.
        if (playerComponent?.Type != PlayerType.Environment) _allPlayerIdsExcludingEnvironment.Add(playerId);
    }

    public void RegisterOnMatchStarted(Action callback) => _onMatchHasStarted.Add(callback);

    public void MarkMatchAsStarted()
    {
        // Runs over a copy, so a callback may register another one without breaking the loop.
        // HasMatchStarted is still false while the callbacks run, and stays so if one throws.
        foreach (var callback in _onMatchHasStarted.ToArray()) callback();
        HasMatchStarted = true;
    }

    public int AmountOfTurnsStartedByPlayer(EntityId playerId) => _amountOfTurnsStartedByPlayer.GetValueOrDefault(playerId);
    public void SetScore(PlayerId playerId, int score) => _scoreByPlayer[playerId] = score;
    public void UpdateMaxFixedArmorInBattle(int value) => _maxFixedArmorInBattle = value;
    /// <summary>
    /// The collection's maximum is the lower limit: with 40 there and 60 in battle the result is
    /// 60, with 30 in battle it is 40.
    /// </summary>
    public int GetFixedArmorScaleValue() => Math.Max(_maxFixedArmorInBattle, _maxFixedArmorInPlayerCollection);
    public void SetObscured() => _matchObscuredCounter++;
    public void ResetObscured() => _matchObscuredCounter--;
}
