/*
 * Checks with real files how UserProgressionDataLoader loads, saves and recovers the state of a
 * player. Each case has a temporary folder of its own, which Dispose deletes. Loader() gives a new
 * loader on every call, so several calls act like several starts of the game that share only what
 * is on disk. Play leaves a file, its copy and an older backup; the tests of damage spoil some of
 * these and tell by the number of gems which one was read.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta.Tests;

public sealed class UserProgressionDataLoaderTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-save").FullName;
    private readonly TestLog _log = new();

    /// <summary>
    /// The name hides System.IO.File inside this class, which is why the static calls are written
    /// out in full.
    /// </summary>
    private string File => Path.Combine(_folder, "user_progression_local.json");

    public void Dispose() => Directory.Delete(_folder, true);

    private UserProgressionDataLoader Loader(Action? onDiskWriteError = null) => new("local", _log, onDiskWriteError: onDiskWriteError, folder: _folder);

    /// <summary>
    /// "other" has no entry in the lineup, and "Gold" differs from "gold" only in case. A new
    /// player must get through both.
    /// </summary>
    private static GameConfigDto Config() => new()
    {
        globalValues = new()
        {
            initialGameState = new() { initialAvatarId = "a", initialAvatarFrameId = "f", initialProfileThemeId = "t", initialProfileOrnamentId = "o", initialHeroes = ["hero", "other"], initialHeroXp = 5 },
            initialResources = new() { ["gold"] = 50, ["Gold"] = 7 }, tutorial = new() { InventoryMovedTutorial = "moved" }, wavesMaxStamina = 4, pvpMaxStamina = 5, activeAbilityUnlockProgressionRequirement = 1,
        },
        battles = new() { treasureBeach = new() { maxStamina = 6 }, campaigns = new() { [CampaignType.Standard] = [new() { id = "first", battles = [new() { maxAttempts = 2 }] }] } },
        player = new()
        {
            powerLevelsConfig = [new() { maxStamina = 60 }],
            playerProfileAssets =
            [
                new() { id = "theme", type = PlayerProfileAssetType.Theme, extraData = new() { type = PlayerProfileAssetExtraDataType.Default } },
                new() { id = "ornament", type = PlayerProfileAssetType.Ornament, extraData = new() { type = PlayerProfileAssetExtraDataType.FactionUnlock } },
            ],
        },
        units = new() { lineup = new() { ["hero"] = new() { stats = new() { ProgressionIndex = 2 } } } },
        shop = new() { staminaShopTiers = [] },
    };

    /// <summary>A player who has 7 gems since the last start and 8 in the file.</summary>
    private void Play()
    {
        UserProgressionData data = Loader().LoadOrCreate().State;
        foreach (int gems in new[] { 7, 8 })
        {
            data.resources.SetResource(ResourceType.gems, gems);
            Loader().Save(data);
            // Loading counts as a start and keeps the state with 7 gems as the backup. The 8 gems
            // saved afterwards are in the file and its copy only.
            if (gems == 7) Loader().LoadOrCreate();
        }
    }

    [Fact]
    public void ANewPlayerStartsWithWhatIsConfigured()
    {
        (UserProgressionData data, bool isNew) = Loader().LoadOrCreate();
        Assert.True(isNew);
        // LoadOrCreate has already put an empty state on disk, before InitModel fills it.
        Assert.Equal("{}", Loader().LoadUserProgressionDataFileContent());
        Loader().InitModel(data, isNew, Config());
        // Read by another loader, so InitModel must have saved the state itself.
        Assert.Contains("hero", Loader().LoadUserProgressionDataFileContent());
        (data, isNew) = Loader().LoadOrCreate();

        Assert.False(isNew);
        // The 7 under "Gold" are not added to the 50.
        Assert.Equal((50, 0), (data.resources.GetResourceAmount(ResourceType.gold), data.resources.GetResourceAmount(ResourceType.gems)));
        Assert.Equal((2, 5, 1), (data.units.GetUnit("hero").progressionIndex, data.units.GetUnit("hero").xp, (int)data.units.GetUnit("hero").primaryAbility));
        // Without a lineup entry the hero starts at index 0. That is below the required 1, so the
        // ability stays at 0 too.
        Assert.Equal((0, 0), (data.units.GetUnit("other").progressionIndex, (int)data.units.GetUnit("other").primaryAbility));
        Assert.NotNull(Assert.Single(data.campaigns.data[CampaignType.Standard]["first"].campaignLevels).tokens);
        // Each store of energy starts full, at its configured maximum.
        Assert.Equal(
            (60, 4, 5, 6),
            (data.energy.energyWhenUpdated, data.waves.BattleTokens.energyWhenUpdated, data.pvp.BattleTokens.energyWhenUpdated, data.treasureBeach.BattleTokens.energyWhenUpdated));
        Assert.Equal((true, false), (data.player.IsPlayerProfileThemeUnlocked("theme"), data.player.IsPlayerProfileOrnamentUnlocked("ornament")));
        Assert.Equal(["F15_Avatar_a", "F15_Frame_f", "F15_Theme_theme", "F10", "tut:moved"], data.player.seen);
        Assert.Empty(_log.Lines.FindAll(line => line.StartsWith("Error")));
    }

    /// <summary>
    /// A null content deletes the file. "{}" and the case with only a window are valid JSON but
    /// hold no usable state, so the copy with 8 gems steps in. In the last case only an unknown
    /// category and the energy are bad, so the 9 gems of the file itself are kept.
    /// </summary>
    [Theory]
    [InlineData("", 8)]
    [InlineData("null", 8)]
    [InlineData("{}", 8)]
    [InlineData("{\"window\":{\"width\":540},\"resources\":{}}", 8)]
    [InlineData("{\"resources\":{\"_resources\":{\"Global\":{\"gems\":9", 8)]
    [InlineData(null, 8)]
    [InlineData("{\"resources\":{\"_resources\":{\"Global\":{\"gems\":9},\"Of a later version\":{\"x\":1}}},\"energy\":\"\"}", 9)]
    public void ADamagedFileCostsNoMoreThanWhatIsDamaged(string? content, int gems)
    {
        Play();
        if (content == null) System.IO.File.Delete(File);
        else System.IO.File.WriteAllText(File, content);

        (UserProgressionData data, bool isNew) = Loader().LoadOrCreate();

        Assert.Equal((false, gems), (isNew, data.resources.GetResourceAmount(ResourceType.gems)));
        // The error is logged even when only a part was lost, and the damaged text is set aside
        // unchanged. A deleted file leaves nothing to set aside.
        Assert.Contains(_log.Lines, line => line.StartsWith("Error UserProgressionDataLoader: loading user state failed, but recovered"));
        if (content != null) Assert.Equal(content, System.IO.File.ReadAllText(File + UserProgressionDataLoader.CORRUPT_ENDING));
    }

    /// <summary>Without its copy, what was saved at the last start is left; never a state that lacks a part.</summary>
    [Fact]
    public void AFlippedBitIsNoticed()
    {
        Play();
        byte[] good = System.IO.File.ReadAllBytes(File);
        for (int i = 0; i < good.Length; i += 7)
        {
            byte[] bad = [.. good];
            // Flipping the lowest bit can turn the digit 8 into 9, which is still valid JSON.
            // Parsing alone would not notice that.
            bad[i] ^= 1;
            System.IO.File.WriteAllBytes(File, bad);
            // Deleted in every round, or the copy would answer and the older backup would never be
            // put to use.
            System.IO.File.Delete(File + UserProgressionDataLoader.COPY_ENDING);
            int gems = Loader().LoadOrCreate().State.resources.GetResourceAmount(ResourceType.gems);
            Assert.True(gems is 7 or 8, $"{gems} gems after byte {i}");
        }
    }

    [Fact]
    public void WhatLaterDamageDoesIsSetAsideBesideTheFirst()
    {
        Play();
        // Three damages give two files, because the same content is not set aside twice.
        foreach (string damage in new[] { "{1", "{2", "{2" })
        {
            System.IO.File.WriteAllText(File, damage);
            Loader().LoadOrCreate();
        }
        // The pattern goes on after the ending, since a later file gets a longer name than the
        // first.
        Assert.Equal(["{1", "{2"], Directory.GetFiles(_folder, "*" + UserProgressionDataLoader.CORRUPT_ENDING + "*").Order().Select(System.IO.File.ReadAllText));
    }

    /// <summary>A virus scanner, a backup program.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AFileThatSomebodyHoldsIsNotWrittenOver(bool hasCopy)
    {
        Play();
        if (!hasCopy) System.IO.File.Delete(File + UserProgressionDataLoader.COPY_ENDING);
        string saved = System.IO.File.ReadAllText(File);
        // One loader is kept throughout, because Recovery and SaveProblem belong to the loader
        // that met the fault.
        UserProgressionDataLoader loader = Loader();
        using (new FileStream(File, FileMode.Open, FileAccess.Read, FileShare.None))
        {
            UserProgressionData data = loader.LoadOrCreate().State;
            // The copy holds the latest 8 gems, the backup only the 7 of the last start.
            Assert.Equal(hasCopy ? 8 : 7, data.resources.GetResourceAmount(ResourceType.gems));
            Assert.Equal(SavedStateFault.Unreadable, loader.Recovery!.Fault);
            data.resources.SetResource(ResourceType.gems, 99);
            // Without the copy Save has to refuse by itself, or the older state would replace the
            // 8 gems in the held file. With the copy it is called only where a held file can be
            // replaced, which Windows does not allow.
            if (!hasCopy || !OperatingSystem.IsWindows()) loader.Save(data);
        }
        // With the copy nothing is older, so that the player goes on and saves.
        Assert.Equal(!hasCopy, saved == System.IO.File.ReadAllText(File));
        Assert.Equal(!hasCopy, loader.SaveProblem != null);
    }

    [Fact]
    public void WhatANewerVersionKnowsIsKept()
    {
        Play();
        string json = System.IO.File.ReadAllText(File);
        // The 13 is the length of the text searched for, so the insertion lands just behind the
        // brace. The insertion at 1 comes second because it would shift the index found before.
        json = json.Insert(json.IndexOf("\"resources\":{", StringComparison.Ordinal) + 13, "\"later\":[1,{\"a\":2}],").Insert(1, "\"much\":{\"later\":true},");
        System.IO.File.WriteAllText(File, json);
        // One loader reads and another saves, so the unknown parts have to travel with the state.
        // The second round reads what the first one wrote.
        for (int i = 0; i < 2; i++) Loader().Save(Loader().LoadOrCreate().State);
        string after = System.IO.File.ReadAllText(File);
        Assert.Contains("\"later\":[1,{\"a\":2}]", after);
        Assert.Contains("\"much\":{\"later\":true}", after);
    }

    [Fact]
    public void WithoutAnyReadableFileThePlayerStartsAnew()
    {
        Play();
        System.IO.File.WriteAllText(File, "{");
        // The file, the backup and the copy must all be unreadable before the player counts as
        // new.
        foreach (string ending in new[] { UserProgressionDataLoader.BACKUP_ENDING, UserProgressionDataLoader.COPY_ENDING }) System.IO.File.WriteAllText(File + ending, "");
        Assert.True(Loader().LoadOrCreate().IsNew);
    }

    [Fact]
    public void AWriteThatOnlyLacksItsNameCounts()
    {
        Play();
        // With the copy still there, the 8 gems would not prove that the temporary file was read.
        System.IO.File.Delete(File + UserProgressionDataLoader.COPY_ENDING);
        // This is how the folder looks when a write ends just before the rename. The complete
        // temporary file must win over the backup with 7 gems.
        System.IO.File.Move(File, File + AtomicFile.TemporaryEnding);
        (UserProgressionData data, bool isNew) = Loader().LoadOrCreate();
        Assert.Equal((false, 8), (isNew, data.resources.GetResourceAmount(ResourceType.gems)));
    }

    [Fact]
    public void AFailedWriteIsReported()
    {
        // Loaded before the hook is set, because creating a state writes to disk as well.
        UserProgressionData data = Loader().LoadOrCreate().State;
        bool wasReported = false;
        // The hook is static and would make the writes of other tests fail too, hence the reset in
        // the finally block.
        AtomicFile.Changing = () => throw new IOException("The disk is read-only.");
        try { Loader(() => wasReported = true).Save(data); }
        finally { AtomicFile.Changing = null; }
        Assert.True(wasReported);
    }

    /// <summary>That the player can mend.</summary>
    [Fact]
    public void AFullDiskIsToldApart()
    {
        if (!OperatingSystem.IsLinux()) return;
        UserProgressionDataLoader loader = Loader();
        UserProgressionData data = loader.LoadOrCreate().State;
        // On Linux each write to /dev/full fails for lack of space. The link has the name of the
        // temporary file, so the loader writes into that device.
        System.IO.File.CreateSymbolicLink(File + AtomicFile.TemporaryEnding, "/dev/full");
        // The first save meets the full disk. Then the link is gone, and the second save must
        // clear both signs on the same loader.
        foreach (bool isFull in new[] { true, false })
        {
            loader.Save(data);
            Assert.Equal((isFull, isFull), (loader.IsDiskFull, loader.SaveProblem != null));
            System.IO.File.Delete(File + AtomicFile.TemporaryEnding);
        }
    }

    [Fact]
    public void TheTransferCodeIsKeptApart()
    {
        UserProgressionData data = Loader().LoadOrCreate().State;
        data.transferCode = "abcdefgh";
        Loader().Save(data);
        Assert.Equal("abcdefgh", Loader().LoadOrCreate().State.transferCode);
        Assert.DoesNotContain("abcdefgh", System.IO.File.ReadAllText(File));
        string secrets = Assert.Single(Directory.GetFiles(_folder, "secrets*"));
        // Only the owner may read and write the file. Windows has no such modes to ask for.
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, System.IO.File.GetUnixFileMode(secrets));
        // Nothing is saved after this, so Reset itself has to remove the code from disk.
        data.Reset();
        Assert.Null(Loader().LoadOrCreate().State.transferCode);
    }
}
