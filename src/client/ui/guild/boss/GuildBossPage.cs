/*
 * Puts the guild boss screens into named states with a made-up player, so that each can be looked
 * at without playing. States pairs a name with an action, and nearly all of these go through Open,
 * which grows the player, joins a guild if asked, opens the guild boss and settles the services.
 * The action then opens a popup or changes the page on top of that. The two debug buttons show
 * further rewards with random values.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>The guild boss of a made-up player, and the screens before and after an attack.</summary>
public sealed class GuildBossPage : MenuPage
{
    public const string Boss = "Boss", Helpers = "Helpers", Ranking = "Ranking", Briefing = "Briefing", Guard = "Guard", Modifiers = "Modifiers", Reward = "Reward", SeasonEnd = "SeasonEnd",
        Contributions = "Contributions", NoGuild = "NoGuild", NewHero = "Briefing, a new hero comes", Over = "Over", Later = "Later";

    /// <summary>The reward for members who have fought a defeated boss or taken part in a season.</summary>
    internal static GuildBossRewardPlayerStateDto Fallen => new()
    {
        bannerId = "shield8", damageDealt = 40_200, guildBossRewardId = new("chestBoss3"), guildXp = 220, setCount = 2, setIndex = new(1), tierIndex = new(2), unitBossId = "vharrBossVanthrask:8",
    };

    /// <inheritdoc cref="Fallen"/>
    internal static GuildSeasonRewardPlayerStateDto Ended => new() { bannerId = "shield8", finalPosition = 2, finalSetIndex = new(1), finalTierIndex = new(3), guildBossRewardId = new("chestBoss3"), season = 156 };

    public override string Name => "guildboss";

    protected override DebugElement[] Controls => [new DebugButton("Another fallen boss", ShowReward), new DebugButton("Another end of a season", ShowSeasonEnd)];

    private static ChestId AnyChest => new($"chestBoss{Rng.Range(1, 6)}");

    /// <summary>
    /// Empty when there are no emblems, since there would be nothing to pick from.
    /// </summary>
    private string AnyEmblem => MadeUp.Menus.Player.guildProgression.GetAllEmblems() is { Count: > 0 } all ? all[Rng.Range(0, all.Count)].emblemId : "";

    /// <summary>Shows the reward for a boss, also for the last one, which has its own text.</summary>
    private void ShowReward()
    {
        var menus = MadeUp.Menus;
        // Bosses are read from the guild's tiers below, so a player without a guild is first
        // brought into one.
        if (!menus.Player.guildProgression.IsInGuild()) Open(menus);
        // Sets without a current boss encounter or a boss id drop out through OfType. Distinct
        // gives a boss that occurs in several sets the same chance as the others.
        List<string> bosses = [.. (menus.Player.guildBossProgression.GetTiers() ?? []).SelectMany(tier => tier.Sets).Select(set => set.GetCurrentBossEncounter()?.BossUnitId).OfType<string>().Distinct()];
        // With no boss found the button does nothing, as the random pick needs at least one.
        if (bosses.Count > 0) menus.guildBossReward.Get()!.Show(new()
        {
            bannerId = AnyEmblem, damageDealt = Rng.Range(10, 100_000), guildBossRewardId = AnyChest, guildXp = 220, setCount = 3, setIndex = new(Rng.Range(0, 3)),
            tierIndex = new(Rng.Range(0, Enum.GetValues<Rarity>().Length)), unitBossId = bosses[Rng.Range(0, bosses.Count)],
        }, () => { });
    }

    private void ShowSeasonEnd() => MadeUp.Menus.guildBossSeasonEnd.Get()!.Show(
        new() { bannerId = AnyEmblem, finalPosition = Rng.Range(0, 9999), finalSetIndex = new(1), finalTierIndex = new(Rng.Range(0, 5)), guildBossRewardId = AnyChest }, () => { });

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Boss, menus => Open(menus)),
        (Helpers, menus =>
        {
            Open(menus);
            menus.guildBossScreen.Get()!.ShowPanel(GuildBossScreen.HELPERS_TAB_INDEX);
        }),
        (Ranking, menus =>
        {
            Open(menus, ranking: true);
            Player.Services.Settle();
        }),
        (Briefing, menus =>
        {
            Open(menus);
            menus.viewCommandExecutor.ShowGuildBossBattlePreviewPopup(Find(menus, 0), () => { });
        }),
        (NewHero, menus =>
        {
            Grow(battles: 30);
            // The event begins before Open, so that the page and the preview are built while it is
            // running.
            MadeUpPlayer.BeginLiveEvent(Player, "heroRelease");
            Open(menus);
            menus.viewCommandExecutor.ShowGuildBossBattlePreviewPopup(Find(menus, 0), () => { });
        }),
        (Guard, menus =>
        {
            Open(menus);
            menus.viewCommandExecutor.ShowGuildBossBattlePreviewPopup(Find(menus, 1), () => { });
        }),
        (Modifiers, menus =>
        {
            Open(menus);
            menus.viewCommandExecutor.ShowGuildBossSupportingBattleInfoPopup(Find(menus, 2).GetModifiers(), Find(menus, 2));
        }),
        (Reward, menus =>
        {
            Open(menus);
            menus.guildBossReward.Get()!.Show(Fallen, () => { });
        }),
        (SeasonEnd, menus =>
        {
            Open(menus);
            menus.guildBossSeasonEnd.Get()!.Show(Ended, () => { });
        }),
        (Contributions, menus =>
        {
            Open(menus);
            menus.viewCommandExecutor.ShowGuildBossContributions(new(0), new(0));
            Player.Services.Settle();
        }),
        (NoGuild, menus => Open(menus, isMember: false)),
        (Over, menus =>
        {
            Open(menus);
            var page = menus.guildBossScreen.Get()!;
            // The reset comes first, and the calls after it switch on just what the end of a
            // season shows.
            page.ResetForStateSwitch();
            page.SetLeaderboardButtonVisibility(true);
            page.SetStateTitleVisibility(title => KalnLocalization.Ui.GuildBossScreen_StateTitle_SeasonEnding(title, menus.Player.guildBossProgression.GetSeasonId() ?? 0));
            page.SetStateSubtitleVisibility(KalnLocalization.Ui.GuildBossScreen_StateSubtitle_SeasonEnding);
        }),
        (Later, menus =>
        {
            Grow(battles: 30);
            // The guild is joined here and not by Open, because the season has to be moved forward
            // before the page opens.
            MadeUpPlayer.JoinGuild(Player);
            Player.Services.Settle();
            var boss = menus.Player.guildBossProgression;
            boss.CheatForwardToIndex(new(1), new(0));
            // Settles once before the first check and again after each claim, until no reward is
            // pending. Skipping ahead can leave more than one, and an unclaimed reward would still
            // be waiting when the page opens.
            for (Player.Services.Settle(); boss.GetPendingBossReward() != null; Player.Services.Settle()) boss.ClaimBossReward();
            // The player has already joined above, so Open must not join again.
            Open(menus, isMember: false);
        }),
    ];

    /// <summary>
    /// With isMember false the joining is merely skipped; a guild that the player already has
    /// stays.
    /// </summary>
    private void Open(MenuSystems menus, bool isMember = true, bool ranking = false)
    {
        // The player is grown and the download is forced before the command, so that the guild
        // boss can be opened. Settling comes last, for the work that opening it has started.
        Grow(battles: 30);
        menus.Player.FeatureUnlocker.ForceDownloadDLC();
        if (isMember) MadeUpPlayer.JoinGuild(Player);
        menus.viewCommandExecutor.ToGuildBoss(true, ranking);
        Player.Services.Settle();
    }

    /// <summary>
    /// Goes from the current encounter up to its set and picks a neighbour there. The states use 0
    /// for the boss and 1 and 2 for the guards. It needs a current encounter, so Open must have run
    /// before.
    /// </summary>
    private static GuildBossEncounterModel Find(MenuSystems menus, int encounter) => menus.Player.guildBossProgression.GetCurrentBossEncounter()!.Parent.Encounters[encounter];
}
