/*
 * Checks how the player's state gets to disk, to listeners and in from the server. Each test has
 * its own temporary folder, an empty state and a loader on that folder, and reads results back
 * through the loader rather than from memory. Two listeners write what they hear into one list.
 * They hang on the static GlobalEvents, so the constructor adds them and Dispose has to take them
 * off again, or later tests would call into this one.
 */
using System.Reflection;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

// All who play in the same process hear of changes.
public sealed class PlayerStateTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-state").FullName;
    private readonly UserProgressionData _data = new();
    private readonly UserProgressionDataLoader _loader;
    private readonly List<string> _heard = [];
    /// <summary>
    /// Kept as fields because removal needs the very delegates that were added; a lambda written
    /// anew would not match.
    /// </summary>
    private readonly Action _all, _chat;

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
        // Comes after the listeners are gone and takes the saved state with it, so nothing may
        // still be writing here.
        Directory.Delete(_folder, true);
    }

    /// <summary>
    /// Loads the state anew through the loader and never looks at _data, so it shows what has been
    /// written and not what is merely set.
    /// </summary>
    private int Gems => _loader.LoadOrCreate().State.resources.GetResourceAmount(ResourceType.gems);

    /// <summary>A newer version or a careless hand has written it. Whoever has it plays on with all that is sound.</summary>
    [Theory]
    [InlineData("null"), InlineData("{\"unitId\":null}"), InlineData("{\"unitId\":\"sarmaAlmoric\",\"xpLevel\":0}"), InlineData("{\"unitId\":\"sarmaAlmoric\",\"progressionIndex\":99,\"rank\":99,\"xpLevel\":999}")]
    [InlineData("{\"unitId\":\"sarmaAlmoric\",\"progressionIndex\":-1,\"xp\":-5,\"upgrades\":[null],\"items\":null}")]
    [InlineData("{\"unitId\":\"sarmaAlmoric\",\"active\":31,\"passive\":2147483647}")]
    public void AnOddHeroKeepsNobodyFromPlaying(string hero)
    {
        var content = GameContent.Load(Path.GetDirectoryName(Engine.ContentFolder.Of("game"))!);
        LocalPlayer player = new(content, _folder);
        MadeUpPlayer.WinBattles(player, 3);
        player.Keep();
        // From here on the file is the only source: it is edited as plain JSON and read by a
        // second LocalPlayer.
        _data.Reset();
        var file = Path.Combine(_folder, "user_progression_local.json");
        var state = Newtonsoft.Json.Linq.JObject.Parse(File.ReadAllText(file));
        // The digest was stored with the unedited state, so it goes before the heroes are changed.
        state.Remove("digest");
        var heroes = state["units"]!["units"]!;
        // Counted before the two entries are put in. It is the measure for the range at the end.
        var others = heroes.Count();
        (heroes["sarmaAlmoric"], heroes["heroOfTomorrow"]) = (Newtonsoft.Json.Linq.JToken.Parse(hero), Newtonsoft.Json.Linq.JToken.Parse("{\"unitId\":\"heroOfTomorrow\"}"));
        File.WriteAllText(file, state.ToString());

        player = new(content, _folder);
        // Odd levels, ranks or experience may neither wipe out the total power nor push it below
        // 1.
        Assert.InRange(player.Progression.UnitProgression.GetUnlockedUnits().Sum(it => it.GetPower()), 1, int.MaxValue);
        MadeUpPlayer.Win(player, 4);
        // Three battles were won before the file was damaged and the fourth after it, so 5 shows
        // that the earlier progress was still there.
        Assert.Equal(5, player.NextBattle);
        // One fewer than before allows for dropping the damaged hero, but no other may go with it.
        // The upper end leaves room for new ones.
        Assert.InRange(player.Progression.UnitProgression.AmountOfUnlockedUnits(), others - 1, others + 3);
    }

    [Fact]
    public void NobodyEarnsByCraftingLessThanNothing()
    {
        var content = GameContent.Load(Path.GetDirectoryName(Engine.ContentFolder.Of("game"))!);
        var resources = new LocalPlayer(content, null).Progression.resourceProgression;
        var gold = resources.GetResourceAmount(ResourceType.gold);
        // Tries each recipe with -5. A price multiplied by a negative amount and then subtracted
        // would add to the purse, which is why the gold is compared afterwards as well.
        foreach (var recipe in content.Config.resourceCrafting!.recipes) Assert.IsNotType<SuccessCraftResourceResult>(resources.Craft(new ResourceAmount(recipe.resource) with { Amount = -5 }, fromWhereToFind: false));
        Assert.Equal(gold, resources.GetResourceAmount(ResourceType.gold));
    }

    /// <summary>The system may end a game that nobody looks at, without another frame.</summary>
    [Theory, InlineData(true, 7), InlineData(false, 0)]
    public void WhoeverLeavesTheGameForAMomentLosesNothing(bool leaves, int kept)
    {
        // Private members are reached by name. If _player or OnPaused is renamed, this still
        // compiles and fails only when it runs.
        const BindingFlags Own = BindingFlags.Instance | BindingFlags.NonPublic;
        using Engine.World world = new(new(540, 960));
        LocalPlayer player = new(GameContent.Load(Path.GetDirectoryName(Engine.ContentFolder.Of("game"))!), _folder);
        player.Progression.resourceProgression.SetResourceLocally(ResourceType.gems, 0);
        // Puts 0 gems on disk, so that the case without leaving has a known value to find.
        player.Keep();
        var globals = new Engine.SceneObject("Globals").Add<Globals>();
        typeof(Globals).GetField("_player", Own)!.SetValue(globals, player);
        // These 7 exist only in memory until something saves them. No frame is run, so
        // OnPaused(true) must do it alone, and OnPaused(false) must leave the 0.
        player.Progression.resourceProgression.AddResourceLocally(ResourceType.gems, 7);
        typeof(Globals).GetMethod("OnPaused", Own)!.Invoke(globals, [leaves]);
        Assert.Equal(kept, Gems);
    }

    [Fact]
    public void ManyChangesAreWrittenOnceAFrame()
    {
        UserProgressionSave save = new(_data, _loader);
        // With nothing asked for, a frame tells nobody.
        save.Update();
        Assert.Empty(_heard);
        foreach (var gems in new[] { 1, 2, 3 })
        {
            _data.resources.SetResource(ResourceType.gems, gems);
            save.Save(UserProgressionSaveType.Chat);
        }
        // Three saves have been asked for, yet the file is untouched until Update.
        Assert.Equal(0, Gems);
        save.Update();
        // The second frame has nothing left to do. Otherwise the list would hold more than one
        // "chat" and one "all". Saving Chat reaches the listeners of All too, after those of Chat.
        save.Update();
        Assert.Equal((3, "chat all"), (Gems, string.Join(' ', _heard)));
        _heard.Clear();
        _data.resources.SetResource(ResourceType.gems, 4);
        // Does not wait for Update: the 4 is on disk and two notices have been heard by the time
        // it returns.
        save.SaveImmediately(UserProgressionSaveType.All);
        Assert.Equal((4, 2), (Gems, _heard.Count));
    }

    [Fact]
    public void WhatAScreenChangesWhenItHearsOfAChangeIsWrittenToo()
    {
        UserProgressionSave save = new(_data, _loader);
        Action spend = () =>
        {
            // Lets only the first notice through. Without this the listener would ask for a save
            // each time it hears of one, without end.
            if (_data.resources.GetResourceAmount(ResourceType.gems) != 5) return;
            _data.resources.SetResource(ResourceType.gems, 4);
            save.Save(UserProgressionSaveType.All);
        };
        GlobalEvents.AddGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, spend);
        _data.resources.SetResource(ResourceType.gems, 5);
        save.Save(UserProgressionSaveType.All);
        // The first frame writes 5 and calls the listener, which sets 4 and asks again in the
        // middle of that frame. That request must not be lost when the first one is marked as
        // done.
        save.Update();
        save.Update();
        // Taken off before the comparison, so that a failing one leaves no listener behind.
        GlobalEvents.RemoveGameStateUpdatedPerFrameAction(UserProgressionSaveType.All, spend);
        Assert.Equal(4, Gems);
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
        // Counts notices, because a refused state must not be announced either.
        _data.OnSyncedPlayerState += () => synced++;
        GameStateSynchronizer synchronizer = new(_data, new MockUserProgressionSave(), new GameConfigData(new NullLogger()), new NullLogger(), false);
        // NOW becomes the present time in milliseconds, as text. The cases without it test a state
        // that has no timestamp.
        synchronizer.SetProgression(json.Replace("NOW", TimeManager.CurrentClientTimeUtcNoTimeTravel().ToMillisSince1970()));
        // Both values belong together: (5, 1) for a state that is taken, (0, 0) for one that is
        // refused. Gems stand first in the damaged cases, so reading them before the fault shows
        // up would be noticed.
        Assert.Equal((gems, gems > 0 ? 1 : 0), (_data.resources.GetResourceAmount(ResourceType.gems), synced));
        // A new case that expects gems also needs the version "v" in its JSON.
        Assert.Equal(gems > 0 ? "v" : null, _data.gameConfigData.gameConfigVersion);
    }
}
