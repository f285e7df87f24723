/*
 * Opens the popups for milestones and for the ends of seasons with invented tables of rewards.
 * Each state goes to the home screen first and opens its popup from there. The milestones and the
 * guild boss hand their rows straight to the popup, while the arena's league is put in place
 * beforehand as an answer of IPvpProgression.
 */
using KalnMeta;

namespace KalnClient;

/// <summary>Shows long lists of rewards, longer than those of the content.</summary>
public sealed class SeasonRewardsPage : MenuPage
{
    /// <summary>
    /// TestScenes refers to the first two states by these very texts, so both places have to change
    /// together.
    /// </summary>
    public const string Milestones = "Forty milestones", Arena = "A season of the arena", Boss = "A season of a guild's boss";

    private const int AmountOfMilestones = 40, ReachedPoints = 100, RewardOfEach = 5, CostOfEach = 15, Season = 236, OwnPosition = 61;

    private static readonly (int Position, int TrophyPoints)[] _arenaPositions = [(0, 35), (1, 20), (2, 15), (9, 12), (49, 10), (249, 8), (999, 5), (2999, 2)];
    /// <summary>
    /// Must ascend, because each range ends just before the next position. Two neighbours share a
    /// chest, so eight positions need four chests.
    /// </summary>
    private static readonly int[] _bossPositions = [0, 1, 2, 9, 49, 199, 499, 1999];

    /// <summary>The ids of the content's chests, the best first.</summary>
    private static readonly string[] _arenaChests = ["chestRankFirst", "chestRankTop", "chestRankMiddle", "chestRankLast"], _bossChests = ["chestBoss5", "chestBoss4", "chestBoss3", "chestBoss2"];

    public override string Name => "seasonrewards";

    protected override (string, Action<MenuSystems>)[] States => field ??=
    [
        (Milestones, menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            // The rewards run from 5 to 200 and the costs from 15 to 600. With 100 points reached,
            // the sixth cost of 90 lies below them and the seventh of 105 above.
            var milestones = Enumerable.Range(1, AmountOfMilestones).Select(k => (Reward.ForResource(ResourceType.hreCurrency, RewardOfEach * k), (int?)(CostOfEach * k)));
            menus.milestoneRewardsPopup.Get()!.Show(milestones, ReachedPoints, null);
        }),
        (Arena, menus =>
        {
            MadeUp.Answer<IPvpProgression>((question, _) => question != nameof(IPvpProgression.GetPvpLeagueConfigData) ? null : new PvpLeagueDto
            {
                leagueVisualId = "Copper",
                leagueSeasonEndPositions = [.. _arenaPositions.Select((it, i) => new PvpLeagueSeasonEndPosition { position = it.Position, trophyPoints = it.TrophyPoints, reward = new() { chestId = new(_arenaChests[i / 2]) } })],
            });
            menus.viewCommandExecutor.ToHome(false);
            menus.seasonRewardsPopup.Get()!.ShowForPvp(0);
        }),
        (Boss, menus =>
        {
            menus.viewCommandExecutor.ToHome(false);
            // Position 2 covers 2 to 8, as 9 comes next; the last one, 1999, has no end.
            menus.seasonRewardsPopup.Get()!.ShowForGuildBoss([.. _bossPositions.Select((position, i) => new GuildBossSeasonEndRewardConfigDto
            {
                position = position, maxPosition = i + 1 < _bossPositions.Length ? _bossPositions[i + 1] - 1 : null, chestId = new(_bossChests[i / 2]),
            })], Season, OwnPosition);
        }),
    ];
}
