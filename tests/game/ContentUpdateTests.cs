/*
 * Plays content updates through against a small web server of its own, which answers from a
 * dictionary of paths and bytes. A test puts files there under names that carry their version,
 * tells a ContentServices which version is wanted, and turns Update or the game's frames until it
 * is no longer busy. Further ContentServices over the same temporary folder then act as later
 * starts of the game, so what one has brought, marked as good or given up reaches the next through
 * the disk. Some tests open the whole game instead and look at what a running player gets.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Text;
using Engine;
using KalnClient;
using KalnCore;
using KalnMeta;
using Newtonsoft.Json.Linq;

namespace Kaln.Tests;

[Trait("Seconds", "35")]
public sealed class ContentUpdateTests : IDisposable
{
    /// <summary>
    /// The player's disk. xUnit makes a new instance of the class for each test, so no test sees
    /// what another has downloaded, while several services within one test share it as successive
    /// starts.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-content").FullName;
    private readonly HttpListener _host = new();
    /// <summary>
    /// Keys are whole request paths with their leading slash, such as "/bundles/manifest_x.json".
    /// The test writes here while the server's task reads, hence the concurrent kind.
    /// </summary>
    private readonly ConcurrentDictionary<string, byte[]> _files = [];
    private readonly string _address = $"http://localhost:{GameServer.FindPort()}";

    public ContentUpdateTests()
    {
        _host.Prefixes.Add(_address + "/");
        _host.Start();
        // The server runs beside the test and nobody awaits it. GetContextAsync stands outside the
        // try on purpose: when Dispose closes the listener the pending call throws, and that ends
        // the loop.
        _ = Task.Run(async () =>
        {
            while (_host.IsListening)
            {
                var context = await _host.GetContextAsync();
                try
                {
                    var isKnown = _files.TryGetValue(context.Request.Url!.AbsolutePath, out var file);
                    // A path that nobody has published gets a 404 with an empty body. Several
                    // tests count on this for a file that is missing at the host.
                    context.Response.StatusCode = isKnown ? 200 : 404;
                    context.Response.Close(file ?? [], false);
                }
                // On a busy machine whoever asked may be gone. The others still want an answer.
                catch (Exception gone) when (gone is HttpListenerException or IOException or InvalidOperationException) { }
            }
        });
    }

    public void Dispose()
    {
        // The server ends before the folder goes, so that no new answers are given out while the
        // files are being deleted.
        _host.Close();
        Directory.Delete(_folder, true);
    }

    /// <summary>The game as it starts next.</summary>
    private ContentServices Start() => new(Folders.Content, _folder, EnvironmentData.For("game.example.org"), ["http://localhost:9", _address], new NullLogger(), new TimeSource());

    /// <summary>
    /// The version is reckoned from text, but the body served is content when that is given.
    /// Publish(text + " ", "{") therefore offers a single brace under the version of a whole
    /// configuration, which is how a broken download is imitated.
    /// </summary>
    private string Publish(string text, string? content = null)
    {
        var version = GameConfigFileValidator.GetVersion(text);
        _files[$"/config/GameConfig.{version}.json"] = Encoding.UTF8.GetBytes(content ?? text);
        return version;
    }

    /// <summary>
    /// Makes a start of its own that only downloads and never loads. Whatever the caller sees
    /// afterwards in another Start() has thus come through the folder.
    /// </summary>
    private void Announce(string version)
    {
        var services = Start();
        // The first host does not answer, so the second one is asked.
        services.Updates.ApplyGameConfigState(new() { gameConfigVersion = version });
        Beside.Wait(() => !services.IsBusy, services.Update);
    }

    [Fact]
    public void ANewerConfigurationCountsFromTheNextStart()
    {
        var text = File.ReadAllText(Path.Combine(ContentBuild.Prepare(Folders.Content), ContentBuild.GameConfig));
        // The shipped value serves twice: as what is expected without an update, and as part of
        // the text to be replaced. The replacement needs the exact spelling without spaces; if it
        // did not match, the text and so its version would stay the shipped ones.
        var energy = Start().Load().Config.globalValues.minUnitsNeededForBattle;
        var newer = Publish(text.Replace($"\"minUnitsNeededForBattle\":{energy}", "\"minUnitsNeededForBattle\":77"));
        Announce(newer);
        var services = Start();
        Assert.Equal((77, newer), (services.Load().Config.globalValues.minUnitsNeededForBattle, services.Versions.GameConfig));

        // Developers may go back to what came with this build, and return.
        services.Settings.SetGameConfigOverride([], false);
        // Changing the setting alone does not count as newer rules. Only after ReadNewer has
        // looked again does HasNewerRules turn true.
        Assert.False(services.HasNewerRules);
        services.ReadNewer();
        Assert.True(services.HasNewerRules);
        // An empty list and null are different things here: the empty list is an override that
        // leads back to the shipped rules, null takes the override away and 77 counts again.
        Assert.Equal((energy, true), (services.Load().Config.globalValues.minUnitsNeededForBattle, services.IsGameConfigOverridden));
        services.Settings.SetGameConfigOverride(null, false);
        Assert.Equal((77, false), (services.Load().Config.globalValues.minUnitsNeededForBattle, services.IsGameConfigOverridden));
        // From here on 77 is the last that was good, and the failures below must all fall back to
        // it rather than to the shipped value.
        services.MarkAsGood();

        // One that broke off on its way is not taken, and one that this version cannot read, or could not play by, is given up for the last that was good.
        Announce(Publish(text + " ", "{"));
        Assert.Equal(77, Play());
        // Both bodies match their versions, so they do arrive. The first has a number where units
        // belong and cannot be read; the second is still valid JSON, but its battles are null and
        // the real ones sit under another name.
        foreach (var bad in (string[])["{\"clientGameConfig\": {\"units\": 3}}", text.Replace("\"battles\":{", "\"battles\":null,\"former\":{")])
        {
            var version = Publish(bad);
            // The second round names the same version again. It must stay given up, although the
            // server goes on asking for it.
            for (var i = 0; i < 2; i++)
            {
                Announce(version);
                Assert.Equal(77, Play());
            }
        }

        // So is one with which the game begins, and never gets further.
        var hanging = Publish(text.Replace($"\"minUnitsNeededForBattle\":{energy}", "\"minUnitsNeededForBattle\":78"));
        Announce(hanging);
        // Loaded, but never marked as good, which is what a game that hangs after its start leaves
        // behind. The next Play() must give 77 and not 78, also when the same version is announced
        // once more.
        Assert.Equal(78, Start().Load().Config.globalValues.minUnitsNeededForBattle);
        for (var i = 0; i < 2; i++)
        {
            Assert.Equal(77, Play());
            Announce(hanging);
        }
        // Another version is not held back by the failure of the one before: 79 is new and gets
        // its own try.
        var last = Publish(text.Replace($"\"minUnitsNeededForBattle\":{energy}", "\"minUnitsNeededForBattle\":79"));
        Announce(last);
        Assert.Equal(79, Play());

        // Developers may write in it.
        var file = Path.Combine(_folder, "gameconfigs", $"GameConfig.{last}.json");
        // The file keeps its name while its text changes, so the two no longer agree. Since 80 is
        // read all the same, a start does not measure the stored file against its name as a
        // download is measured.
        File.WriteAllText(file, File.ReadAllText(file).Replace("\"minUnitsNeededForBattle\":79", "\"minUnitsNeededForBattle\":80"));
        Assert.Equal(80, Play());

        // A start that goes well from beginning to end. MarkAsGood has to follow Load, and it
        // makes whatever was loaded the one to fall back to next time.
        int Play()
        {
            var started = Start();
            var read = started.Load().Config.globalValues.minUnitsNeededForBattle;
            started.MarkAsGood();
            return read;
        }
    }

    /// <summary>Without a new start, at the next page. What cannot be read changes nothing.</summary>
    [Fact, Trait("Category", "Slow")]
    public void NewerRulesTakeOverInARunningGame()
    {
        using var world = GameWorld.Open();
        var services = Start();
        var content = services.Load();
        LocalPlayer player = new(content, _folder, new(Content: services));
        KalnApplication.Open(content, player);
        var (energy, text) = (content.Config.globalValues.staminaRegenerationTime, File.ReadAllText(Path.Combine(ContentBuild.Prepare(Folders.Content), ContentBuild.GameConfig)));
        Step(() => !Globals.Get().menuSystems.home.IsInstantiated());
        // The value is read in two places, the global configuration and the player's progression.
        // Both have to change together, or the page and the player would go by different rules.
        Assert.Equal((energy, energy), GetEnergy());

        var newer = Publish(text.Replace($"\"staminaRegenerationTime\":{energy}", "\"staminaRegenerationTime\":77"));
        Announce(newer);
        // The newer rules are on the disk by now, but the running game keeps its own until it goes
        // to a page. ToHome below is that moment.
        Assert.Equal((energy, energy), GetEnergy());
        Globals.Get().menuSystems.viewCommandExecutor.ToHome(true);
        Assert.Equal((77, 77, newer), (GetEnergy().Rule, GetEnergy().Player, player.Services.GetGameConfigVersion()));

        Announce(Publish("{\"clientGameConfig\": {\"units\": 3}}"));
        // The unreadable rules get two visits to the home page, with time in between for whatever
        // the services have begun. The third visit then shows the shipped value, not 77; this test
        // never marks 77 as good itself.
        for (var i = 0; i < 2; i++)
        {
            Globals.Get().menuSystems.viewCommandExecutor.ToHome(true);
            Step(() => services.IsBusy);
        }
        Globals.Get().menuSystems.viewCommandExecutor.ToHome(true);
        Assert.Equal((energy, energy), GetEnergy());

        (int Rule, int Player) GetEnergy() => (Globals.Get().gameConfigData.gameConfigDto!.globalValues.staminaRegenerationTime, player.Progression.staminaProgression.GetConfiguredStaminaRegenerationTime());

        // Takes the place of the class's method of the same name within this test. It uses the
        // services of the running game instead of a new start, and waits by turning frames.
        void Announce(string version)
        {
            // The first host does not answer, so the second one is asked.
            services.Updates.ApplyGameConfigState(new() { gameConfigVersion = version });
            Step(() => services.IsBusy);
        }

        // One frame passes before the condition is first asked, so that work which begins in a
        // frame has had its chance. The assertion at the end makes sure that the wait ended
        // because the condition was met.
        void Step(Func<bool> isWaiting)
        {
            world.Step(1 / 30f);
            Beside.Wait(() => !isWaiting(), () => world.Step(1 / 30f));
            Assert.False(isWaiting());
        }
    }

    /// <summary>The game that runs was built before anybody thought of it.</summary>
    [Fact, Trait("Category", "Slow")]
    public void ABattleWithItsOwnBoardHeroTextsAndTalkIsDelivered()
    {
        // Both a count and an index from zero: after twelve victories, over battles 0 to 11, the
        // next one is battles[12]. The changed battle must be the one the player has reached.
        const int Battle = 12;
        using var world = GameWorld.Open();
        var errors = GameWorld.ListErrors(world);
        KalnLocalization.Languages.Init(Folders.Content, ContentTexts.English);
        var services = Start();
        var content = services.Load();
        LocalPlayer player = new(content, _folder, new(Content: services));
        MadeUpPlayer.WinBattles(player, Battle);
        KalnApplication.Open(content, player);
        // Whoever has quests to claim begins with them.
        Beside.Wait(() => Globals.Get().menuSystems.home.IsInstantiated() || SceneObject.FindAll<PageScreen>().Length > 0, () => world.Step(1 / 30f));

        var newer = Path.Combine(_folder, "newer");
        var files = ContentFiles.Read(Folders.Content);
        // Copied first, because setting the Id on the board itself would rename the shipped one in
        // the list. The heroes and enemies below are copies too, so that they have every field
        // their models had, under new keys.
        var board = files.Boards[0].DeepClone();
        board["Id"] = "C1_Delivered";
        files.Boards.Add(board);
        var heroes = (JObject)files.Game["units"]!["lineup"]!;
        heroes["sarmaNewcomer"] = heroes["sarmaAlmoric"]!.DeepClone();
        var enemies = (JObject)files.Game["units"]!["npc"]!;
        enemies["skorrNewcomer"] = enemies["skorrNpc1TutWarrior"]!.DeepClone();
        (files.Texts["Units/sarmaNewcomer_Name"], files.Texts["Units/skorrNewcomer_Name"], files.Texts["Story/delivered"]) = ("Newcomer", "Stranger", "Nobody knew of me when your game was made.");
        files.Game["dialogues"]!["delivered"] = JArray.Parse("""[{"nameKey": "Units/sarmaNewcomer_Name", "assetName": "sarmaNewcomer", "position": "BottomLeft", "textKeys": ["Story/delivered"]}]""");
        var battle = files.Game.SelectToken($"battles.campaigns.Standard[0].battles[{Battle}]")!;
        (battle["boardId"], battle["units"], battle["tutorials"]) = ("C1_Delivered", JArray.Parse("""[["skorrNewcomer:1"]]"""), JObject.Parse("""{"startFirstBattle": "delivered"}"""));
        ContentBuild.Write(files, newer);
        var host = Path.Combine(_folder, "host");
        // Publish lays the built content out as a host would have it, and FindFault must find
        // nothing wrong with it before any of it is served.
        ContentBuild.Publish(newer, host);
        Assert.Null(DeliveredContent.FindFault(newer, null, null));
        // Each file is served under its path within the host folder: host/bundles/x.json becomes
        // "/bundles/x.json". The backslashes are turned for Windows, since request paths have
        // none.
        foreach (var file in Directory.GetFiles(host, "*", SearchOption.AllDirectories)) _files["/" + Path.GetRelativePath(host, file).Replace('\\', '/')] = File.ReadAllBytes(file);

        // The first host does not answer.
        services.AskHost();
        Beside.Wait(() => !services.IsBusy, () => world.Step(1 / 30f));
        Globals.Get().menuSystems.viewCommandExecutor.ToHome(true);
        Assert.Equal("Newcomer", KalnLocalization.Translate("Units/sarmaNewcomer_Name"));
        Assert.Contains("sarmaNewcomer", player.Progression.UnitProgression.GetAllUnits().Select(unit => unit.Id));
        var campaign = player.Progression.campaignProgressions.GetFunnelCampaign();
        Globals.Get().menuSystems.Battles!.StartCampaignMatch(campaign.CampaignId, Battle, KalnBattle.CampaignType.Standard);
        HashSet<string> said = [];
        // At most 900 frames of a thirtieth of a second, so half a minute of game time. Frames
        // spent on loading pass inside the wait and do not count, which keeps a slow machine from
        // using up the limit.
        for (var frame = 0; frame < 900 && !said.Any(text => text.Contains("Nobody knew of me")); frame++)
        {
            Beside.Wait(() => !Loader.IsLoading(), () => world.Step(1 / 30f));
            world.Step(1 / 30f);
            // After ten seconds of game time the start button is tapped, if there is one. The
            // equality makes it a single tap.
            if (frame == 300 && NewPlayerTests.Find("StartBattle") is { } start) EventRouter.TapAt(start.RectTransform.OnScreen().Center);
            // Labels are gathered in each frame, since a line of talk may be gone again by the
            // time the loop ends.
            said.UnionWith(SceneObject.FindAll<TextLabel>().Select(label => label.Text));
        }
        Assert.Contains(said, text => text.Contains("Nobody knew of me"));
        // The recording names the board that the battle was really set up with, so this fails if
        // the game had quietly used the former one.
        Assert.Equal("C1_Delivered", SceneObject.FindAll<KalnMainView>()[0].GetRecordedReplay()!.BattleConfiguration!.Board.Id);
        Assert.Empty(errors);
    }

    /// <summary>A line that breaks off, somebody in between, or a mistake at the host: the game stays as it is, and can be helped later.</summary>
    [Theory]
    [InlineData("whole", true)]
    [InlineData("package is damaged", false)]
    [InlineData("package is missing", false)]
    [InlineData("manifest is damaged", false)]
    [InlineData("package cannot be read", false)]
    [InlineData("package has another form", false)]
    [InlineData("name leads elsewhere", false)]
    [InlineData("for another version", false)]
    [InlineData("disk is full", false)]
    public void OnlyWholePackagesAreTaken(string state, bool isTaken)
    {
        var built = ContentBuild.Prepare(Folders.Content);
        var manifest = ContentManifest.Read(built);
        // Two states put something else in place of the tiles. The others add a space to the
        // shipped text, which means the same as JSON but has another hash, so it counts as a newer
        // package.
        var tiles = state switch { "package cannot be read" => "{", "package has another form" => "[null]", _ => null } ?? File.ReadAllText(Path.Combine(built, ContentBuild.Tiles)) + " ";
        // Hash and size are taken from the very text chosen above. A package that cannot be read
        // is thus still described correctly, and only reading it can show the mistake.
        ContentPackage package = new(GameConfigFileValidator.GetVersion(tiles), Encoding.UTF8.GetByteCount(tiles));
        manifest.packages[state == "name leads elsewhere" ? "../../user.json" : ContentBuild.Tiles] = package;
        var version = GameConfigFileValidator.GetVersion(manifest.ToString());
        // The version was reckoned before the extra space is added, so the damaged manifest is
        // valid JSON that no longer fits its name.
        _files[$"/bundles/manifest_{version}.json"] = Encoding.UTF8.GetBytes(manifest + (state == "manifest is damaged" ? " " : ""));
        // Replacing one letter by another keeps the length. The size alone would not show this
        // damage; the hash has to.
        if (state != "package is missing") _files[$"/bundles/{package.hash}.json"] = Encoding.UTF8.GetBytes(state == "package is damaged" ? tiles.Replace('a', 'b') : tiles);

        ContentServices services = new(Folders.Content, _folder, EnvironmentData.For("game.example.org"), [_address], new NullLogger(), new TimeSource());
        services.Load();
        // A file that bears the name of the folder stands in its way, so nothing can be stored
        // below it. That behaves like a full disk without filling one.
        if (state == "disk is full") File.WriteAllText(Path.Combine(_folder, "bundles"), "");
        services.Packages.Apply(new() { toManifestVersion = version, clientVersion = state == "for another version" ? "0.0.1" : null, upgradeBehaviour = ManifestUpgradeBehaviour.FORCE_UPGRADE_IMMEDIATELY },
            isStart: true, null);
        // Meanwhile the player waits.
        Assert.Equal(state != "for another version", services.Packages.IsForced);
        Beside.Wait(() => !services.IsBusy, services.Update);
        Assert.False(services.Packages.IsForced);
        // Only these two outcomes are settled here: a whole package leaves no failure to report, a
        // disk that takes nothing does.
        if (state is "whole" or "disk is full") Assert.Equal(!isTaken, services.Packages.TakeFailure());
        var content = Start().Load();
        Assert.NotEmpty(content.Tiles);
        // Looked at through a new start. The folder differs from the shipped one only where the
        // update was taken, and the tiles must be there in either case.
        Assert.Equal(isTaken, content.Folder != Folders.Content);
    }

    /// <summary>A sound that was mended later comes like other content, and goes with it.</summary>
    [Fact]
    public void NewerSoundsTakeThePlaceOfTheFormer()
    {
        const string Bank = "season_end";
        var built = ContentBuild.Prepare(Folders.Content);
        var manifest = ContentManifest.Read(built);
        // The shipped version is noted before the manifest is changed, since the test goes back to
        // it at the end. Single also insists that there is exactly one package for this bank.
        var (before, former) = (manifest.version, manifest.packages.Keys.Single(name => name.StartsWith($"Sounds/{Bank}_", StringComparison.Ordinal)));
        var text = File.ReadAllText(Path.Combine(built, former)) + " ";
        var hash = GameConfigFileValidator.GetVersion(text);
        // The hash is part of the package's name, so the newer one has another key. Without the
        // removal the manifest would list two packages for one bank.
        manifest.packages.Remove(former);
        manifest.packages[$"Sounds/{Bank}_{hash}.bnk"] = new(hash, Encoding.UTF8.GetByteCount(text));
        _files[$"/bundles/{hash}.json"] = Encoding.UTF8.GetBytes(text);
        var version = GameConfigFileValidator.GetVersion($"{manifest}");
        _files[$"/bundles/manifest_{version}.json"] = Encoding.UTF8.GetBytes($"{manifest}");
        var place = Path.Combine(WwiseSoundBankManager.GetBanksPersistentDataPath(), Bank + ".bnk");
        // The order matters: the first call brings the newer sound into its place, the second goes
        // back to the shipped packages, after which the file must be gone.
        Assert.Equal((text, null), (Take(version), Take(before)));

        string? Take(string wanted)
        {
            ContentServices services = new(Folders.Content, _folder, EnvironmentData.For("game.example.org"), [_address], new NullLogger(), new TimeSource());
            services.Packages.Apply(new() { toManifestVersion = wanted }, isStart: true, null);
            Beside.Wait(() => !services.IsBusy, services.Update);
            return File.Exists(place) ? File.ReadAllText(place) : null;
        }
    }

    /// <summary>The game itself may have been what was wrong.</summary>
    [Fact]
    public void ANewerGameTriesWhatTheOneBeforeCouldNotRead()
    {
        GameConfigUpgradeManager upgrades = new(new(_folder));
        upgrades.Set("former", null, "rules");
        upgrades.MarkGameConfigAsFailingToLoad();
        // The calls run in this order and share the folder. The build that failed still refuses
        // the rules, a newer one does not, and asking a second time shows that this was not
        // forgotten.
        Assert.Equal([true, false, false], new[] { "former", "newer", "newer" }.Select(IsRefused));

        bool IsRefused(string build)
        {
            // A fresh manager for each question, so the answer comes from what was stored and not
            // from memory. The build is told apart by multiConfigHash.
            GameConfigUpgradeManager kept = new(new(_folder));
            new GameConfigPicker(kept, new(), new() { multiConfigHash = build }, new(_folder), new("")).RemoveOldUpgrade();
            return kept.IsFailing("rules");
        }
    }

    /// <summary>Whoever takes part in an experiment still does after an update, before any server has answered.</summary>
    [Fact]
    public void ABuildHasTheRulesOfItsExperiments()
    {
        var services = Start();
        var usual = services.Load().Config.globalValues.staminaRegenerationTime;
        // The version named was never published, so its rules cannot arrive. Only the variation is
        // kept, and the next start has to find the rules for it in the shipped content.
        services.Updates.ApplyGameConfigState(new() { gameConfigVersion = "gone", variations = [.. services.Variations.Take(1)] });
        services = Start();
        Assert.True(services.Load().Config.globalValues.staminaRegenerationTime < usual);
        // Developers look at the others.
        services.Settings.SetGameConfigOverride([], false);
        Assert.Equal(usual, services.Load().Config.globalValues.staminaRegenerationTime);
        services.Settings.SetGameConfigOverride(null, false);
    }

    /// <summary>The last that was good stays until the next one has proved to be, and what was brought in vain goes too.</summary>
    [Fact]
    public void FormerPackagesGo()
    {
        // One, two and three added spaces give three hashes, and so three manifests that differ in
        // their tiles package alone.
        var versions = Enumerable.Range(1, 3).Select(PublishTiles).ToArray();
        Assert.Equal([versions[0]], Take(versions[0], isGood: true));
        Assert.Equal([versions[0], versions[1]], Take(versions[1], isGood: false));
        Assert.Equal([versions[1]], Take(versions[1], isGood: true));

        // Nothing comes behind the player's back where that is not wanted.
        var services = StartHere();
        services.Packages.BackgroundDownloadsAllowed = false;
        services.Packages.Apply(new() { toManifestVersion = versions[2] }, isStart: false, null);
        Beside.Wait(() => !services.IsBusy, services.Update);
        Assert.Equal((versions[1], versions[2]), (services.Packages.Version, services.Packages.PendingVersion));
        // While the manifest is locked the package may be fetched but does not take effect.
        // Unlocking makes it the active one at once, with no further Update in between.
        services.Packages.SetActiveManifestLocked(true);
        services.Packages.BackgroundDownloadsAllowed = true;
        Beside.Wait(() => !services.IsBusy, services.Update);
        Assert.Equal(versions[1], services.Packages.Version);
        services.Packages.SetActiveManifestLocked(false);
        Assert.Equal(versions[2], services.Packages.Version);

        // Goes through three starts: one brings the version, one loads it and either proves it
        // good or leaves without doing so, and one loads again so that what is no longer needed
        // can go. The result keeps the order of versions, whatever order the disk lists its
        // folders in.
        string[] Take(string version, bool isGood)
        {
            var services = StartHere();
            services.Packages.Apply(new() { toManifestVersion = version }, isStart: true, null);
            Beside.Wait(() => !services.IsBusy, services.Update);
            services = StartHere();
            services.Load();
            if (isGood) services.MarkAsGood();
            else services.Trials.Leave(0);
            services = StartHere();
            Assert.NotEmpty(services.Load().Tiles);
            services.Trials.Leave(0);
            var folder = Path.Combine(_folder, "bundles");
            var there = Directory.GetDirectories(folder).Select(it => Path.GetFileName(it)).ToHashSet();
            // Each has one package of its own, and the index.
            Assert.Equal(there.Count + 1, Directory.GetFiles(folder).Length);
            return [.. versions.Where(there.Contains)];
        }
    }

    /// <summary>The page knows no other way out.</summary>
    [Fact]
    public void ThePlayerWaitsForWhatTheServerNamesLast()
    {
        // Much larger than the others, so that the total changes while the player is already
        // waiting. The progress must stay within its total even then.
        var longer = PublishTiles(5000);
        var packages = StartHere();
        List<(ulong Left, ulong Total)> progress = [];
        List<(bool IsThere, string Version)> ends = [];
        Wait(PublishTiles(1));
        packages.Packages.Apply(new() { toManifestVersion = longer }, isStart: false, null);
        Beside.Wait(() => !packages.IsBusy, packages.Update);
        Wait(PublishTiles(2));
        packages.Packages.Apply(new() { toManifestVersion = packages.Packages.BuiltInVersion }, isStart: false, null);
        // Two waits, and exactly one end for each, with the version named last. The second ends
        // well although nothing is left to bring, because the server went back to what the game
        // came with.
        Assert.Equal([(true, longer), (true, packages.Packages.BuiltInVersion)], ends);
        Assert.All(progress, it => Assert.True(it.Left <= it.Total));
        Assert.Contains(progress, it => it.Left == 0);

        void Wait(string version)
        {
            packages.Packages.Apply(new() { toManifestVersion = version, upgradeBehaviour = ManifestUpgradeBehaviour.FORCE_UPGRADE_IMMEDIATELY }, isStart: false, null);
            // The download in the foreground is begun only once its size is known.
            Beside.Wait(() => packages.Packages.TotalSize > 0, packages.Update);
            packages.Packages.DownloadAllPendingAssetBundlesInForeground((left, total) => progress.Add((left, total)), isThere => ends.Add((isThere, packages.Packages.Version)));
        }
    }

    /// <summary>What it named before arrives later, since it had to be brought.</summary>
    [Fact]
    public void WhatTheServerHasTakenBackDoesNotCount()
    {
        var built = ContentBuild.Prepare(Folders.Content);
        var (game, global) = (File.ReadAllText(Path.Combine(built, ContentBuild.GameConfig)), File.ReadAllText(Path.Combine(built, ContentBuild.GlobalConfig)));
        var newer = GameConfigFileValidator.GetVersion(global + " ");
        _files[$"/{GlobalConfigDownloadUrl.GetPath(newer)}"] = Encoding.UTF8.GetBytes(global + " ");
        var services = StartHere();
        services.Packages.SetActiveManifestLocked(true);
        Name(Publish(game + " "), newer, PublishTiles(1));
        var (own, packages) = (ContentBuild.VersionsOf(built), services.Packages.BuiltInVersion);
        // Taken back before any Update has run, so whatever was fetched for the first naming
        // finishes when it is no longer wanted.
        Name(own.GameConfig, own.GlobalConfig, packages);
        Beside.Wait(() => !services.IsBusy, services.Update);
        services.Packages.SetActiveManifestLocked(false);
        services.Load();
        Assert.Equal((own, packages), (services.Versions, services.Packages.Version));
        // Nor does it stay on the disk.
        var downloads = Path.Combine(_folder, "gameconfigs");
        Assert.Single(Directory.GetFiles(downloads));
        // Making the services is enough to clear the folder; nothing is loaded here.
        StartHere();
        Assert.Empty(Directory.GetFiles(downloads));

        // Packages that could not be brought hold rules back only as long as they are wanted.
        var rules = Publish(game + "  ");
        // The same rules are named twice. With a manifest that the host does not have they must
        // wait, and the shipped ones count; once the shipped packages are wanted again, nothing
        // holds them back.
        foreach (var (wanted, expected) in new[] { ("missing", own.GameConfig), (packages, rules) })
        {
            Name(rules, own.GlobalConfig, wanted);
            Beside.Wait(() => !services.IsBusy, services.Update);
            services.Load();
            Assert.Equal(expected, services.Versions.GameConfig);
        }

        void Name(string? gameVersion, string? globalVersion, string manifestVersion)
        {
            services.Packages.Apply(new() { toManifestVersion = manifestVersion }, isStart: false, null);
            services.Updates.ApplyGameConfigState(new() { gameConfigVersion = gameVersion });
            services.Updates.ApplyGlobalGameConfigState(new() { globalGameConfig = globalVersion });
        }
    }

    /// <summary>
    /// Has only the host that answers, where Start() puts a dead one in front. That spares the wait
    /// in tests which are not about changing hosts.
    /// </summary>
    private ContentServices StartHere() => new(Folders.Content, _folder, EnvironmentData.For("game.example.org"), [_address], new NullLogger(), new TimeSource());

    /// <param name="number">Of spaces that make it another one.</param>
    private string PublishTiles(int number)
    {
        var built = ContentBuild.Prepare(Folders.Content);
        var (manifest, tiles) = (ContentManifest.Read(built), File.ReadAllText(Path.Combine(built, ContentBuild.Tiles)) + new string(' ', number));
        // The entry must be in the manifest before the version is reckoned, since the version is
        // that of the manifest's whole text. The size is in bytes, not characters.
        manifest.packages[ContentBuild.Tiles] = new(GameConfigFileValidator.GetVersion(tiles), Encoding.UTF8.GetByteCount(tiles));
        _files[$"/bundles/{manifest.packages[ContentBuild.Tiles].hash}.json"] = Encoding.UTF8.GetBytes(tiles);
        var version = GameConfigFileValidator.GetVersion($"{manifest}");
        _files[$"/bundles/manifest_{version}.json"] = Encoding.UTF8.GetBytes($"{manifest}");
        return version;
    }

    /// <summary>Whoever writes content sees it in the game that runs, also after a mistake.</summary>
    [Fact, Trait("Category", "Slow")]
    public void WhatIsWrittenMeanwhileIsTakenOver()
    {
        // A copy, because the test writes into the files and the shipped content is shared with
        // other tests.
        var folder = Path.Combine(_folder, "content");
        foreach (var file in Directory.EnumerateFiles(Folders.Content, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(folder, Path.GetRelativePath(Folders.Content, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
        using var world = GameWorld.Open();
        var content = GameContent.Load(folder);
        KalnLocalization.Languages.Init(folder, ContentTexts.English);
        KalnApplication.Open(content, new(content, null));
        ContentWatch watch = new(folder);
        var (rules, words) = (Path.Combine(folder, "game", "globals.json"), Path.Combine(folder, "text", "start.json"));

        File.WriteAllText(rules, File.ReadAllText(rules).Replace("\"staminaRegenerationTime\":300", "\"staminaRegenerationTime\":}"));
        // Gives the watch thirty rounds, with a little real time between them, to come upon the
        // broken file before it is mended.
        for (var i = 0; i < 30; i++, Thread.Sleep(1)) Step();
        File.WriteAllText(words, File.ReadAllText(words).Replace("\"Back soon\"", "\"Back later\""));
        // Mends the very spot that was broken above. If the mistake had stopped the watch, 77
        // would never arrive and the wait would not be met.
        File.WriteAllText(rules, File.ReadAllText(rules).Replace("\"staminaRegenerationTime\":}", "\"staminaRegenerationTime\":77"));
        Beside.Wait(() => Globals.Get().userProgression.staminaProgression.GetConfiguredStaminaRegenerationTime() == 77, Step);
        Assert.Equal("Back later", KalnLocalization.Translate("UI/Maintenance_Title"));

        void Step()
        {
            world.Step(1 / 30f);
            watch.Update();
        }
    }

    /// <summary>Whoever is new has other things to see.</summary>
    [Fact, Trait("Category", "Slow")]
    public void NewsComeAfterTheFirstVictory()
    {
        using var world = GameWorld.Open();
        var services = Start();
        var content = services.Load();
        LocalPlayer player = new(content, _folder, new(EnvironmentData.For("game.example.org"), Content: services));
        KalnApplication.Open(content, player);
        KalnClient.Loader.LoadMeta();
        Assert.False(services.News.IsEnabled());
        MadeUpPlayer.WinBattles(player, 1);
        // The meta game is loaded anew before the question is put again, just as it was before the
        // first one.
        KalnClient.Loader.LoadMeta();
        Assert.True(services.News.IsEnabled());
    }

    /// <summary>Posts come with their pictures, stay over a restart, and the former ones are read until newer ones are there.</summary>
    [Fact, Trait("Category", "Slow")]
    public void NewsAreReadAlsoWithoutAConnection()
    {
        const string Resources = "/newsfeed/resources/";
        // Shared by the local functions below. It decides which feed is published and announced,
        // and what the player's progression answers when asked.
        var isTester = false;
        Tell("first", "{\"posts\": [{\"entryId\": \"a\", \"title\": \"Hello\", \"isHeadline\": true, \"mainImageFileName\": \"a.png\", \"mainBodyFileName\": \"a.html\"}]}", "a.png", "a.html");
        Assert.Equal(["a"], Read());
        Tell("second", "{", "b.png");
        Assert.Equal(["a"], Read());
        // The picture of c is not at the host yet, so that post is left out. The other two are
        // listed at once: one names a path that leads elsewhere, the other names no picture.
        Tell("third", "{\"posts\": [{\"entryId\": \"c\", \"mainImageFileName\": \"c.png\"}, {\"entryId\": \"bad\", \"mainImageFileName\": \"../../user.json\"}, {\"entryId\": \"d\"}]}");
        Assert.Equal(["bad", "d"], Read());
        // The picture came too late, and is asked for again.
        Tell("third", null, "c.png");
        Assert.Equal(["c", "bad", "d"], Read());
        Assert.Equal("c.png", File.ReadAllText(Path.Combine(Start().News.GetBaseResourcesPath()!, "c.png")));
        // Testers also read on what is not out yet.
        isTester = true;
        // No preview has been told yet, so testers get the ordinary posts. Once there is one they
        // read that, and turning isTester off again brings the ordinary ones back from the disk.
        Assert.Equal(["c", "bad", "d"], Read());
        Tell("next", "{\"posts\": [{\"entryId\": \"e\"}]}");
        Assert.Equal(["e"], Read());
        isTester = false;
        Assert.Equal(["c", "bad", "d"], Read());

        ContentServices StartAs()
        {
            var services = Start();
            // Whatever the news asks of this progression, the answer is isTester at that moment.
            services.News.Init(Answers.Create<INewsfeedProgression>((_, _) => isTester));
            services.News.ToggleActiveNewsfeedType();
            return services;
        }

        List<string> Read() => [.. StartAs().News.GetBlogPosts().Select(post => post.entryId)];

        // A null feed leaves the one already published under that hash, so that only files are
        // added. Each file has its own name as content, which is what the check of c.png compares.
        void Tell(string hash, string? feed, params string[] files)
        {
            if (feed != null) _files[$"/newsfeed/{(isTester ? "PREVIEW" : "SNAPSHOT")}/{hash}.json"] = Encoding.UTF8.GetBytes(feed);
            foreach (var file in files) _files[Resources + file] = Encoding.UTF8.GetBytes(file);
            var services = StartAs();
            services.News.Enable();
            // The first host does not answer.
            services.News.UpdateManifestHash(isTester ? NewsfeedType.Preview : NewsfeedType.Production, hash);
            Beside.Wait(() => !services.IsBusy, services.Update);
        }
    }

    /// <summary>A line that breaks off, or a page of whoever stands in between, must not become the rules.</summary>
    [Fact]
    public void OnlyAWholeGlobalConfigurationCounts()
    {
        const string Text = "{}";
        var version = GameConfigFileValidator.GetVersion(Text);
        // The two answers mean the same as JSON and differ by a space, so only an exact comparison
        // tells them apart. The wrong one comes first: it must leave no file, and must not keep
        // the right one from being taken afterwards.
        Assert.Equal((false, true), (IsTaken(" {}"), IsTaken(Text)));

        bool IsTaken(string answer)
        {
            _files[$"/config/global/GlobalConfig.{version}.json"] = Encoding.UTF8.GetBytes(answer);
            var services = Start();
            services.Updates.SetLatestGlobalGameConfig(version);
            Beside.Wait(() => !services.IsBusy, services.Update);
            return File.Exists(Path.Combine(_folder, "globalconfigs", $"GlobalConfig.{version}.json"));
        }
    }

    [Fact]
    public void WhoeverCannotBeginMayTryAgain()
    {
        using var world = GameWorld.Open();
        var content = GameContent.Load(Folders.Content);
        var attempts = 0;
        // The first two attempts throw and the third succeeds, so the player sees the notice twice
        // before the game opens.
        var start = Startup.Begin(_ => ++attempts < 3 ? throw new IOException("The disk is away.") : (content, new(content, null)));
        start.Play();
        // A second Play must not begin a second attempt. The loop waits for attempts to equal 1
        // and then 2, and the end wants exactly 3.
        start.Play();
        for (var failed = 1; failed < 3; failed++)
        {
            Beside.Wait(() => attempts == failed && SceneObject.FindAll<Button>().Length > 0, () => CampaignGameTests.Step(world, 1));
            // One notice takes the place of the other.
            CampaignGameTests.Step(world, 5);
            Assert.Single(SceneObject.FindAll<Button>());
            CampaignGameTests.Tap("UI/GameIsOpen_TryAgain");
            CampaignGameTests.Step(world, 1);
        }
        CampaignGameTests.WaitFor<KalnMainView>(world);
        Assert.Equal(3, attempts);
    }

    /// <summary>
    /// Names from a host become parts of paths. One that climbs up would leave the folder, and
    /// before one that begins at the root Path.Combine drops the folder altogether.
    /// </summary>
    [Theory, InlineData("../secret"), InlineData("/etc/passwd"), InlineData("a b"), InlineData("")]
    public void NamesFromOutsideStayInTheirFolder(string name) => Assert.False(ContentFileNames.IsSafe(name));
}
