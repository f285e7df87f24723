using Engine;
using KalnBattle;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

[Collection("window"), Trait("Category", "Slow")]
public class DuelTests
{
    /// <summary>From the choice of rules through the match and back.</summary>
    [Fact]
    public void A_developer_fights_a_live_match_and_comes_back()
    {
        using var world = new World(new(540, 960));
        Art.ArtFamilies.Define();
        List<string> errors = [];
        world.Logged += (kind, text, stack) => { if (kind is LogKind.Error or LogKind.Exception or LogKind.Assert) errors.Add(text + "\n" + stack); };
        var content = new ContentBattleSource().Content;
        LocalPlayer player = new(content, null);
        BattleScene.Open(KalnScene.KalnSyncPvp, content, player.Progression);
        LiveMatchServices.Of(Globals.Get()!).IsWatching = true;

        PlayUntil(() => SceneObject.FindAll<SyncPvpBattleHud>().Length > 0);
        PlayUntil(() => SceneObject.FindAll<SyncPvpBattleEndScreen>().Length > 0);
        SceneObject.FindAll<SyncPvpBattleEndScreen>()[0].HandleOnBackToMapTapped();
        PlayUntil(() => SceneObject.FindAll<SyncPvpScreen>().Length > 0);
        Assert.Empty(SceneObject.FindAll<KalnMainView>());

        void PlayUntil(Func<bool> isDone)
        {
            var limit = DateTime.UtcNow.AddSeconds(200);
            while (!isDone())
            {
                Assert.True(DateTime.UtcNow < limit, "It does not go on");
                player.Update();
                world.Step(1 / 30f);
                Assert.Empty(errors);
            }
        }
    }
}
