/*
 * Shows the end screens of several kinds of battle directly, without fighting, and checks that the
 * strip about live events is active just where the battle earned points. One player with a running
 * battlePass event serves the whole test. The arena's screen comes first, then a loop opens the
 * campaign, guild boss, legendary event and waves screens with points and again without.
 */
using Engine;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class ArenaEndTests
{
    [Fact]
    public void EndsOfBattlesTellOfThePassOnlyWhereItGotPoints()
    {
        using var world = GameWorld.Open();
        Art.ArtFamilies.Define();
        var content = new ContentBattleSource().Content;
        LocalPlayer player = new(content, null);
        MadeUpPlayer.WinBattles(player, 16);
        MadeUpPlayer.BeginLiveEvent(player, "battlePass");
        BattleScene.Open(null, content, player.Progression);
        var menus = Globals.Get().menuSystems;
        menus.BattleMenus.kalnBattleEnd.Get()!.ShowPvp(
            true, ([], null), new() { PlayerName = "Aldery", Avatar = AvatarData.CreateDefault(), LeagueVisualId = "Gold", NewPosition = Task.FromResult(3), LootResult = LootResult.Empty() }, () => { }, null);
        // The search includes inactive strips, so a hidden one fails on ActiveSelf. It expects a
        // single strip in the whole scene and therefore has to run before the loop opens further
        // screens.
        Assert.True(Assert.Single(SceneObject.FindAll<RelevantLiveEventsWidget>(inactive: true)).SceneObject.ActiveSelf);

        // No other event runs that a strip could tell of.
        foreach (var hasPoints in (bool[])[true, false])
        {
            // The round without points comes second, so a strip left on by the first round would
            // fail.
            menus.battleResult.Get()!.Show(new(menus.Player.campaignProgressions.GetFunnelCampaign(), 12, hasPoints ? 3 : 0, null, [], [], true, () => { }, () => { }));
            Expect<BattleResultScreen>(hasPoints);
            menus.BattleMenus.ShowGuildBossBattleEndScreen(
                "skorrWarden", Rarity.Common, 1000, 800, 100, 700, null, ([], null), LootResult.Empty(), isFoughtOut: hasPoints, isTooLate: false, null, 1, () => { }, null, []);
            Expect<GuildBossBattleEndScreen>(hasPoints);
            menus.BattleMenus.ShowLegendaryEventBattleEnd(hasPoints ? BattleEndReason.PlayerWon : BattleEndReason.EnemyWon, [], new(), [], [], () => { }, []);
            Expect<LegendaryEventBattleEndScreen>(hasPoints);
            menus.BattleMenus.ShowWavesBattleEnd(hasPoints ? BattleEndReason.PlayerWon : BattleEndReason.EnemyWon, [], [], LootResult.Empty(), () => { }, []);
            Expect<WavesBattleEndScreen>(hasPoints);
        }

        static void Expect<T>(bool hasPoints) where T : Component =>
            Assert.Equal(hasPoints, Assert.Single(SceneObject.FindAll<T>()).GetInChildren<RelevantLiveEventsWidget>(inactive: true)[0].SceneObject.ActiveSelf);
    }
}
