using KalnBattle;

namespace KalnMeta.Tests;

public sealed class UserProgressionDataLoaderTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("kaln-save").FullName;
    readonly TestLog _log = new();

    string File => Path.Combine(_folder, "user_progression_local.json");

    public void Dispose() => Directory.Delete(_folder, true);

    UserProgressionDataLoader Loader(Action? onDiskWriteError = null) => new("local", _log, onDiskWriteError: onDiskWriteError, folder: _folder);

    static GameConfigDto Config() => new()
    {
        globalValues = new()
        {
            initialGameState = new() { initialAvatarId = "a", initialAvatarFrameId = "f", initialProfileThemeId = "t", initialProfileOrnamentId = "o", initialHeroes = ["hero", "other"], initialHeroXp = 5 },
            initialResources = new() { ["gold"] = 50, ["Gold"] = 7 }, tutorial = new() { InventoryMovedTutorial = "moved" }, wavesMaxStamina = 4, activeAbilityUnlockProgressionRequirement = 1,
        },
        battles = new() { campaigns = new() { [CampaignType.Standard] = [new() { id = "first", battles = [new() { maxAttempts = 2 }] }] } },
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
    void Play()
    {
        UserProgressionData data = Loader().LoadOrCreate().State;
        foreach (int gems in new[] { 7, 8 })
        {
            data.resources.SetResource(ResourceType.gems, gems);
            Loader().Save(data);
            if (gems == 7) Loader().LoadOrCreate();
        }
    }

    [Fact]
    public void ANewPlayerStartsWithWhatIsConfigured()
    {
        (UserProgressionData data, bool isNew) = Loader().LoadOrCreate();
        Assert.True(isNew);
        Loader().InitModel(data, isNew, Config());
        (data, isNew) = Loader().LoadOrCreate();

        Assert.False(isNew);
        Assert.Equal((50, 0), (data.resources.GetResourceAmount(ResourceType.gold), data.resources.GetResourceAmount(ResourceType.gems)));
        Assert.Equal((2, 5, 1), (data.units.GetUnit("hero").progressionIndex, data.units.GetUnit("hero").xp, (int)data.units.GetUnit("hero").primaryAbility));
        Assert.Equal((0, 0), (data.units.GetUnit("other").progressionIndex, (int)data.units.GetUnit("other").primaryAbility));
        Assert.NotNull(Assert.Single(data.campaigns.data[CampaignType.Standard]["first"].campaignLevels).tokens);
        Assert.Equal((60, 4), (data.energy.energyWhenUpdated, data.waves.BattleTokens.energyWhenUpdated));
        Assert.Equal((true, false), (data.player.IsPlayerProfileThemeUnlocked("theme"), data.player.IsPlayerProfileOrnamentUnlocked("ornament")));
        Assert.Equal(["F15_Avatar_a", "F15_Frame_f", "F15_Theme_theme", "F10", "tut:moved"], data.player.seen);
        Assert.Empty(_log.Lines.FindAll(line => line.StartsWith("Error")));
    }

    [Theory]
    [InlineData("", 7)]
    [InlineData("null", 7)]
    [InlineData("{\"resources\":{\"_resources\":{\"Global\":{\"gems\":9", 7)]
    [InlineData(null, 7)]
    [InlineData("{\"resources\":{\"_resources\":{\"Global\":{\"gems\":9},\"Of a later version\":{\"x\":1}}},\"energy\":\"\"}", 9)]
    public void ADamagedFileCostsNoMoreThanWhatIsDamaged(string? content, int gems)
    {
        Play();
        if (content == null) System.IO.File.Delete(File);
        else System.IO.File.WriteAllText(File, content);

        (UserProgressionData data, bool isNew) = Loader().LoadOrCreate();

        Assert.Equal((false, gems), (isNew, data.resources.GetResourceAmount(ResourceType.gems)));
        Assert.Contains(_log.Lines, line => line.StartsWith("Error UserProgressionDataLoader: loading user state failed, but recovered"));
        if (content != null) Assert.Equal(content, System.IO.File.ReadAllText(File + UserProgressionDataLoader.CORRUPT_ENDING));
    }

    [Fact]
    public void WithoutAnyReadableFileThePlayerStartsAnew()
    {
        Play();
        System.IO.File.WriteAllText(File, "{");
        System.IO.File.WriteAllText(File + UserProgressionDataLoader.BACKUP_ENDING, "");
        Assert.True(Loader().LoadOrCreate().IsNew);
    }

    [Fact]
    public void AFailedWriteIsReported()
    {
        UserProgressionData data = Loader().LoadOrCreate().State;
        Directory.CreateDirectory(File);
        bool wasReported = false;
        Loader(() => wasReported = true).Save(data);
        Assert.True(wasReported);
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
        if (!OperatingSystem.IsWindows()) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, System.IO.File.GetUnixFileMode(secrets));
        data.Reset();
        Assert.Null(Loader().LoadOrCreate().State.transferCode);
    }
}
