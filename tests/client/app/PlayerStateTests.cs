using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

// All who play in the same process hear of changes.
public sealed class PlayerStateTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kaln-state").FullName;
    readonly UserProgressionData _data = new();
    readonly UserProgressionDataLoader _loader;
    readonly List<string> _heard = [];
    readonly Action _all, _chat;

    public PlayerStateTests()
    {
        _loader = new("local", new NullLogger(), folder: _folder);
        GlobalEvents.AddGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, _all = () => _heard.Add("all"));
        GlobalEvents.AddGameStateUpdatedPerFrameAction(UserProgressionSaveType.Chat, _chat = () => _heard.Add("chat"));
    }

    public void Dispose()
    {
        GlobalEvents.RemoveGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, _all);
        GlobalEvents.RemoveGameStateUpdatedPerFrameAction(UserProgressionSaveType.Chat, _chat);
        Directory.Delete(_folder, true);
    }

    int Gems => _loader.LoadOrCreate().State.resources.GetResourceAmount(ResourceType.gems);

    [Fact]
    public void ManyChangesAreWrittenOnceAFrame()
    {
        UserProgressionSave save = new(_data, _loader);
        save.Update();
        Assert.Empty(_heard);
        foreach (var gems in new[] { 1, 2, 3 })
        {
            _data.resources.SetResource(ResourceType.gems, gems);
            save.Save(UserProgressionSaveType.Chat);
        }
        Assert.Equal(0, Gems);
        save.Update();
        save.Update();
        Assert.Equal((3, "chat all"), (Gems, string.Join(' ', _heard)));
        _heard.Clear();
        _data.resources.SetResource(ResourceType.gems, 4);
        save.SaveImmediately(UserProgressionSaveType.All);
        Assert.Equal((4, 2), (Gems, _heard.Count));
    }

    [Theory]
    [InlineData("{", 0)]
    [InlineData("null", 0)]
    [InlineData("""{"hero":{"resources":{"groupedCurrencies":{"Global":{"gems":5}}}}}""", 0)]
    [InlineData("""{"timestamp":"NOW","hero":{"resources":{"groupedCurrencies":{"Global":{"gems":5}}},"stamina":{"lastUpdatedThreshold":"never"}}}""", 0)]
    [InlineData("""{"timestamp":"NOW","hero":{"resources":{"groupedCurrencies":{"Global":{"gems":5}}},"loot":{"urnOfBalls":{"urn":null}}}}""", 0)]
    [InlineData("""{"timestamp":"NOW","hero":{"resources":{"groupedCurrencies":{"Global":{"gems":5}}},"gameConfigState":{"gameConfigVersion":"v"}}}""", 5)]
    public void AStateOfTheServerIsTakenWholeOrNotAtAll(string json, int gems)
    {
        var synced = 0;
        _data.OnSyncedPlayerState += () => synced++;
        GameStateSynchronizer synchronizer = new(_data, new MockUserProgressionSave(), new GameConfigData(new NullLogger()), new NullLogger(), false);
        synchronizer.SetProgression(json.Replace("NOW", TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970()));
        Assert.Equal((gems, gems > 0 ? 1 : 0), (_data.resources.GetResourceAmount(ResourceType.gems), synced));
        Assert.Equal(gems > 0 ? "v" : null, _data.gameConfigData.gameConfigVersion);
    }
}
