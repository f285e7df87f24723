/*
 * Decides whether a running match has ended and reports the result through the processor's
 * FinishMatch. Execute tests the shared defeat first, which ends the match without a winner, and
 * only then asks GetWinReason about each player that is not the environment. GetWinReason walks
 * the configured victory conditions in their order and hands those that must all hold to IsMet,
 * which relies on the small helpers below it. The class only reads the state itself and remembers
 * nothing between calls.
 */
namespace KalnBattle;

/// <summary>Checks whether the match is over, and finds the winner and the reason.</summary>
public sealed class VerifyMatchEndOperation(IEntityServices services, IMatchState state, IOperationProcessor processor)
    : AOperation(services, state, processor)
{
    private const int MaxTurnsWithoutHumans = 100;

    private readonly record struct WinnerInfo(IEntity Winner, BattleWinnerReason Reason);

    public void Execute()
    {
        // Without this check, a later call could finish a match that has already ended a second
        // time.
        if (!State.IsMatchRunning()) return;
        var config = BattleQuery.GetVictoryConfig();
        var players = State.GetPlayers();
        // The shared loss takes precedence: if a player meets the victory conditions at the same
        // moment, the match still ends with no winner.
        if (DidEveryoneLose(players, config))
        {
            Processor.FinishMatch(BattleWinnerReason.EveryoneLost, EntityId.NO_ENTITY);
            return;
        }

        WinnerInfo? winner = null;
        foreach (var player in players)
        {
            var component = player.GetComponent<PlayerComponent>();
            if (component.Type == PlayerType.Environment || GetWinReason(player, component, config) is not { } reason) continue;
            // When several players win at once, the first team counts, or else the last winner.
            winner = new(player, reason);
            if (component.TeamId == TeamId.Team1_Default) break;
        }
        if (winner is { } found) Processor.FinishMatch(found.Reason, found.Winner.Id);
    }

    private bool DidEveryoneLose(List<IEntity> players, VictoryConfiguration config)
    {
        foreach (var condition in config.LossConditions)
            if (condition == LossConditionType.PlayersHasNoMainUnitsLeft && HaveAllPlayersNoMainUnits(players))
                return true;
        // This limit applies whatever loss conditions are configured. The comparison is strict, so
        // the match goes on at 100 ended turns and is lost at 101.
        return !BattleQuery.HasHumanPlayer() && State.GetMatchTurn().GetAmountOfTurnsEnded(0) > MaxTurnsWithoutHumans;
    }

    /// <summary>
    /// Summons and objects do not keep a player in the match here. The environment is left out, as
    /// it would otherwise count as a player that still stands.
    /// </summary>
    private bool HaveAllPlayersNoMainUnits(List<IEntity> players)
    {
        foreach (var player in players)
            if (player.GetComponent<PlayerComponent>().Type != PlayerType.Environment
                && !player.IsPlayerDefeated(State, countSummons: false, countObjects: false))
                return false;
        return true;
    }

    /// <summary>The reason for the player's victory; null when the player has not won.</summary>
    private BattleWinnerReason? GetWinReason(IEntity player, PlayerComponent component, VictoryConfiguration config)
    {
        // Surrender is tested before the configured conditions, so it brings the victory even when
        // none of them is met.
        if (HaveAllEnemiesSurrendered(player)) return BattleWinnerReason.EnemySurrendered;
        // Becomes true only through a condition of the default branch. With an empty
        // configuration, or with only the two special conditions unmet, the result stays null.
        var won = false;
        foreach (var (condition, amount) in config.VictoryConditions)
        {
            switch (condition)
            {
                // Each of these two conditions is enough for a victory, if no condition before it in the list fails.
                case VictoryConditionType.MainPlayerHasNoHeroesAndSummons:
                    if (IsMainTeamDefeatedBy(component)) return BattleWinnerReason.WonMatch;
                    break;
                case VictoryConditionType.MainPlayerRoundLimitation:
                    // Counts the turns this player has ended, not those of the match: with an
                    // amount of 10, the player wins once their tenth turn has ended.
                    if (component.TeamId == TeamId.Team1_Default && State.GetMatchTurn().GetAmountOfTurnsEndedByPlayer(player.Id) >= (int)amount)
                        return BattleWinnerReason.OutOfRounds;
                    break;
                // All other conditions have to be met.
                default:
                    if (!IsMet(condition, (int)amount, player, component)) return null;
                    won = true;
                    break;
            }
        }
        return won ? BattleWinnerReason.WonMatch : null;
    }

    /// <summary>
    /// A condition type without a case here counts as unmet, so GetWinReason returns null on
    /// reaching it. Computer players cannot meet the victory point condition, and objects of the
    /// enemy count only against a player of the first team.
    /// </summary>
    private bool IsMet(VictoryConditionType condition, int amount, IEntity player, PlayerComponent component) => condition switch
    {
        VictoryConditionType.KillAllEnemyUnits => AreAllEnemiesDefeated(player, countSummons: true, countObjects: false),
        VictoryConditionType.KillAllEnemyUnitsInclPlayer1Objects =>
            AreAllEnemiesDefeated(player, countSummons: true, countObjects: component.TeamId == TeamId.Team1_Default),
        VictoryConditionType.KillAllEnemyMainUnits => AreAllEnemiesDefeated(player, countSummons: false, countObjects: false),
        VictoryConditionType.VictoryPoints => component.Type != PlayerType.AI && component.GetTotalVictoryPoints() >= amount,
        VictoryConditionType.KillEnemyBossUnit => IsForeignBossDead(component),
        _ => false,
    };

    private bool HaveAllEnemiesSurrendered(IEntity player)
    {
        foreach (var enemy in State.GetEnemyPlayers(player, includeEnvironment: false))
            if (!enemy.GetComponent<PlayerComponent>().Surrendered)
                return false;
        return true;
    }

    /// <summary>
    /// The argument is the player who would win, so a member of the first team gets false at once.
    /// Summons still count for the defenders.
    /// </summary>
    private bool IsMainTeamDefeatedBy(PlayerComponent player)
    {
        if (player.TeamId == TeamId.Team1_Default) return false;
        // Keeps a first team without any players from counting as defeated.
        var hasPlayers = false;
        foreach (var (member, _) in State.GetTeamPlayers(TeamId.Team1_Default))
        {
            if (!member.IsPlayerDefeated(State, countSummons: true, countObjects: false)) return false;
            hasPlayers = true;
        }
        return hasPlayers;
    }

    /// <summary>
    /// Returns true for a player without enemies, apart from the test battle case. Dead units count
    /// towards the two units needed there, so one living and one dead unit are enough for the check
    /// to go on.
    /// </summary>
    private bool AreAllEnemiesDefeated(IEntity player, bool countSummons, bool countObjects)
    {
        // A test battle with a single unit does not end, so that the unit can be tried out.
        if (State.GetMatch().IsTestBattle && State.GetPool(EntityPool.AliveUnits).Count + State.GetPool(EntityPool.DeadUnits).Count < 2) return false;
        foreach (var enemy in State.GetEnemyPlayers(player, includeEnvironment: false))
            if (!enemy.IsPlayerDefeated(State, countSummons, countObjects))
                return false;
        return true;
    }

    /// <summary>
    /// Goes by the original owner, so a boss that changed sides still counts as a unit of its first
    /// player. One such dead boss is enough.
    /// </summary>
    private bool IsForeignBossDead(PlayerComponent player)
    {
        foreach (var unit in State.GetPool(EntityPool.DeadUnits))
            if (unit.IsBoss() && unit.GetOriginalPlayerComponent(State) is { } owner && owner.PlayerId != player.PlayerId)
                return true;
        return false;
    }
}
