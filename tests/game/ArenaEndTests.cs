using Engine;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

public class ArenaEndTests
{
    [Fact]
    public void AWonDuelTellsForWhichEventsItCounts()
    {
        using var world = GameWorld.Open();
        Art.ArtFamilies.Define();
        var content = new ContentBattleSource().Content;
        LocalPlayer player = new(content, null);
        MadeUpPlayer.WinBattles(player, 16);
        MadeUpPlayer.BeginLiveEvent(player, "battlePass");
        BattleScene.Open(null, content, player.Progression);
        Globals.Get().menuSystems.BattleMenus.kalnBattleEnd.Get()!.ShowPvp(
            true, ([], null), new() { PlayerName = "Aldery", Avatar = AvatarData.CreateDefault(), LeagueVisualId = "Gold", NewPosition = Task.FromResult(3), LootResult = LootResult.Empty() }, () => { }, null);
        Assert.True(Assert.Single(SceneObject.FindAll<RelevantLiveEventsWidget>(inactive: true)).SceneObject.ActiveSelf);
    }
}
