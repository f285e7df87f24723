/*
 * Checks the data that the battle view shows and the catalogue of visuals behind it: abilities,
 * unit stats, match state, the view clock, tutorials, asset ids, and helpers for rectangles and
 * cameras. Fake plays the interfaces of the battle and answers by member name, with get_ in front
 * for properties. Tests that need scene objects or time make a World of their own and dispose of
 * it at the end. KalnVisuals holds one static configuration, so the tests that replace it remember
 * the former one and put it back in a finally block.
 */
using Engine;
using KalnBattle;
using KalnBattle.Tests;
using KalnMeta;
using Newtonsoft.Json;

namespace KalnClient.Tests;

public class BattleDataTests
{
    [Fact]
    public void AnAbilityTellsTheOverriddenValuesButItsOwnState()
    {
        AbilityConfiguration config = new();
        config.Add(AbilityVariableType.hpPct, new List<int> { 10, 20, 30 });
        TargetingOptions targeting = new() { Rules = TargetingRule.CasterHasNotMoved | TargetingRule.TargetTileIsFree };
        UnitAbility ability = new(ActiveAbilityType.Heal, targeting, new(1), config, 3, null);
        // The override changes the level for which the configuration is read, not the ability's
        // own state: level 3 gives 30 while State.Level stays 1. Once it is removed, level 1 gives
        // 10 again, so levels count from one.
        ability.ActiveAbility!.SetOverrideState(new(3));
        Assert.Equal((1, 30), ((int)ability.State.Level, ability.AbilityConfiguration.GetVariableForLevel(AbilityVariableType.hpPct)));
        ability.ActiveAbility.RemoveOverrideState();
        Assert.Equal(10, ability.AbilityConfiguration.GetVariableForLevel(AbilityVariableType.hpPct));
        Assert.True(ability.ActiveAbility.AllowedOnlyBeforeMove && ability.ActiveAbility.TargetIncludesFreeTile);
        // A heal belongs to the group of regular actions without being a regular attack, so these
        // properties cannot stand in for each other.
        Assert.True(ability.IsRegularAttackOrHealOrRepair && !ability.IsActiveAbilityAndNotRegularAttack && !ability.IsRegularAttack);

        ability.Block(EffectType.Fire);
        ability.Unblock();
        // Unblocking leaves the last reason in place, so a reader has to look at IsBlocked before
        // trusting the reason.
        Assert.Equal((false, EffectType.Fire), (ability.IsBlocked, ability.BlockedReason));
    }

    [Fact]
    public void AUnitInTheLineUpShowsItsUnlockedAbilitiesAndRemainingHealth()
    {
        // The primary ability is locked and must be missing from the result, which leaves the
        // secondary one as the single entry in Abilities.
        var model = Fake<IUnitModel>.New().On("get_Id", _ => "hero").On("get_VisualId", _ => "hero")
            .On("GetStats", _ => new UnitStats { Health = 20, BlockChance = 30 })
            .On("GetPrimaryAbility", _ => new KalnMeta.UnitAbility { Id = nameof(ActiveAbilityType.Heal), IsLocked = true })
            .On("GetSecondaryAbility", _ => new KalnMeta.UnitAbility { Id = nameof(TriggeredAbilityType.FlarretsStrike), Level = new(2) })
            .On("GetSecondaryAbilityConfig", _ => new StatefulAbilityConfiguration(new AbilityState(2))).Object;
        var data = model.ToVisualUnitData(Fake<IVisualBattleQuery>.New().Object, 7);
        // The 7 is the remaining health passed in, while initial and maximum health come from the
        // stats. A block chance of 30 makes CanBlock true.
        Assert.Equal((7, 20, 20), (data.Health, data.InitialHealth, data.MaximumHealth));
        Assert.Equal((true, false), (data.CanBlock, data.HasArmor));
        Assert.Equal(TriggeredAbilityType.FlarretsStrike, Assert.Single(data.Abilities).TriggeredAbility!.Type);
    }

    [Theory]
    [InlineData(null, false, 13), InlineData(20, false, 20), InlineData(20, true, 23)]
    public void AFixedReplacementHidesWhatChangesAStat(int? replacement, bool isModifiable, int expected)
    {
        // Damage is 10 with a modification of 3. Without a replacement that gives 13; a fixed 20
        // stays 20, and a modifiable 20 becomes 23.
        var data = Fake<IVisualUnitData>.New().On("get_Damage", _ => 10).On("get_DamageModification", _ => 3)
            .On("get_DamageModifications", _ => new OrderedDictionary<EntityId, int> { { (EntityId)5, 3 } })
            .On("get_DamageOverride", _ => new StatOverrideData { Value = replacement, IsModifiable = isModifiable }).Object;
        Assert.Equal(expected, data.GetCurrentStatAmount(StatType.Attack));
        // An expected value ending in 3 is one in which the modification counted, so it is listed
        // then and hidden for the fixed 20.
        Assert.Equal(expected % 10 == 3 ? 1 : 0, data.GetActiveDamageModifications().Count);
        Assert.Equal((1, 0), (data.GetCurrentStatAmount(StatType.NumberOfMembers), data.GetCurrentStatAmount(StatType.EvasionChance)));
    }

    [Fact]
    public void BoardsAndUnitsTellHowTheyAreShown()
    {
        KalnBoardType board = new() { MayaGameGrassFileIndex = 10 };
        board.FixGrassIndex();
        board.SetEffectiveBossPlatformSize(7);
        // FixGrassIndex rewrites the field in place, here from 10 to 2. A board that was given no
        // platform size answers 3.
        Assert.Equal((2, 7, 3), (board.MayaGameGrassFileIndex, board.GetEffectiveBossPlatformSize(), new KalnBoardType().GetEffectiveBossPlatformSize()));
        KalnUnitType.UnitCameraSettings camera = new() { _stageScale = 2, _eventStageScale = 3, _eventPodiumScale = 4, _eventStageUnitY = 5, _eventStagePodiumY = 6 };
        // The event values are filled in but ignored until OverrideStageValues is set, so an event
        // gets the ordinary scale of 2. Outside events that scale stays in use even with the
        // switch on, and the empty settings give null, not zero.
        Assert.Equal(2, camera.StageScale(isEvent: true));
        camera.OverrideStageValues = true;
        Assert.Equal((3, 2, null), (camera.StageScale(isEvent: true), camera.StageScale(isEvent: false), KalnUnitType.UnitCameraSettings.Empty.StageScale(isEvent: true)));
        Assert.Equal((4, 5, 6, 0), (camera.PodiumScale(isEvent: true), camera.StageUnitY(isEvent: true), camera.StagePodiumY(isEvent: true), camera.StagePodiumY(isEvent: false)));
    }

    [Fact]
    public void WhatHasNoLookOfItsOwnGetsOneThatCatchesTheEye()
    {
        using World world = new(new(100, 100));
        Sprite Named(string name) => new(new(1, 1), default, default) { Name = name };
        // Many maps are left out, so that lookups have to fall back. The affinity sprites have one
        // entry, which green finds; blue has none and gets the question mark.
        KalnVisualConfiguration visuals = new()
        {
            UnknownSprite = Named("?"), _affinitySprites = [Named("green")], _affinityColorMap = [Color.White], _resourceTypeColors = [Color.Black],
            _affinityMaterialMap = [new(null!)], _affinityBackgroundMaterialMap = [new(null!)],
            WhereToFindCampaignSprites = [new() { CampaignType = CampaignType.Elite, CampaignId = "c1", Sprite = Named("c1") }],
        };
        // A chapter's sprite is found by type and id together: c1 is there for Elite, so the same
        // id under Mirror gives the unknown sprite.
        Assert.Equal(["green", "?", "c1", "?"], new[]
        {
            visuals.AffinitySprite(UnitAffinity.Green), visuals.AffinitySprite(UnitAffinity.Blue),
            visuals.WhereToFindUtilChapterSprite(new(0, CampaignType.Elite, "c1")), visuals.WhereToFindChapterSprite(CampaignType.Mirror, "c1"),
        }.Select(sprite => sprite?.Name));
        Assert.All(
            [visuals.AffinityCoinSprite(default), visuals.ClassSprite(default), visuals.MediumResourceSprite(default), visuals.LargeResourceSprite(default), visuals.DamageTypeSprite(default),
             visuals.ArmorTypeSprite(default), visuals.UnitRarityAbilityFrameSprite(default), visuals.UnitRarityDetailScreenFrameSprite(default), visuals.UnitRaritySmallFrameSprite(default),
             visuals.UnitRarityFrameSprite(default, false), visuals.UnitRarityFrameSprite(default, true)], sprite => Assert.Same(visuals.UnknownSprite, sprite));
        // Materials and textures have no replacement as sprites do, so whoever asks for them must
        // be ready for null.
        Assert.All(
            new object?[] { visuals.UnitRarityBackgroundGradientMaterial(default), visuals.CampaignEventRarityBackgroundMaterial(default), visuals.UnitRarityLutTexture(default), visuals.CampaignEventRarityLUT(default) },
            Assert.Null);
        Assert.Equal((Color.White, new Color(1, 0, 1, 1)), (visuals.UnitRarityFxColor(default), visuals.FactionColor("nobody").GradientTint));
        Assert.Equal((Color.White, Color.Black), (visuals.AffinityColor(default), visuals.ResourceTypeColor(default)));
        Assert.NotSame(visuals.AffinityMaterial(default), visuals.AffinityBackgroundMaterial(default));

        List<string> told = [];
        // Listens before the first lookup through KalnVisuals, because told must end up with just
        // the message about flag; finding the banner has to stay silent.
        world.Logged += (_, text, _) => told.Add(text);
        SceneObject banner = new("Banner");
        visuals.ProductVisuals = [new() { Id = "banner", SceneObject = banner }];
        (visuals.DisabledTokenMaterial, visuals.UiFxSheenMaterial, visuals.UnitTeleportMaterial, visuals.UnitBackgroundRarityGradient, visuals.CampaignEventRarityBackgroundMaterials) = (new(null!), new(null!), new(null!), [new(null!)], [new(null!)]);
        (visuals.UnitRarityLutTextures, visuals.CampaignEventRarityLUTS, visuals.SpritePrefab, visuals.CompositeSpritePrefab, visuals.FallbackStageAsset) = ([new(1, 1)], [new(1, 1)], new(), new(), new());
        (visuals.LiveEventGameModeExtraRewardHeaderWidget, visuals.HeroReleaseEventEmblemPrefab) = (new("Header"), new("Emblem"));
        // The key joins type and id, and the second entry adds a number. In the last assertion c1
        // with 1 reads Elite_c1 and is white, c1 with 2 reads Elite_c1_2 and is black, and c2 has
        // no entry and takes the fallback colors.
        visuals.CampaignVisuals = [new() { Id = "Elite_c1", Colors = new() { Primary = Color.White } }, new() { Id = "Elite_c1_2", Colors = new() { Primary = Color.Black } }];
        var former = KalnVisuals.Configuration;
        KalnVisuals.Init(visuals, []);
        try
        {
            // A faction known to Art.Faction has its colors without being in this configuration;
            // an unknown one gets magenta.
            Assert.Equal((new Color(1, 0, 1, 1), Art.Faction.All[0].Main), (KalnVisuals.FactionColor("nobody").Primary, KalnVisuals.FactionColor(Art.Faction.All[0].Id).Primary));
            Assert.Equal((banner, null), (KalnVisuals.ProductVisualPrefab("banner"), KalnVisuals.ProductVisualPrefab("flag")));
            Assert.Equal(["The Id product visual id: \"flag\" doesn't exist."], told);
            Assert.Same(visuals.AffinityMaterial(default), KalnVisuals.AffinityMaterial(default));
            // The game itself needs none of these: they are for pages that authors add.
            Assert.Equal(
                [visuals.DisabledTokenMaterial, visuals.UiFxSheenMaterial, visuals.UnitTeleportMaterial, visuals.UnitBackgroundRarityGradient[0], visuals.CampaignEventRarityBackgroundMaterials[0], visuals.UnitRarityLutTextures[0],
                 visuals.CampaignEventRarityLUTS[0], visuals.LiveEventGameModeExtraRewardHeaderWidget, visuals.HeroReleaseEventEmblemPrefab, visuals.SpritePrefab, visuals.CompositeSpritePrefab, visuals.FallbackStageAsset],
                new object?[]
                {
                    KalnVisuals.DisabledTokenMaterial, KalnVisuals.UiFxSheenMaterial, KalnVisuals.GetUnitTeleportMaterial(), KalnVisuals.UnitRarityBackgroundGradientMaterial(default), KalnVisuals.GetCampaignEventRarityBackgroundMaterial(default),
                    KalnVisuals.GetUnitRarityLutTexture(default), KalnVisuals.GetCampaignEventRarityLUT(default), KalnVisuals.GetRewardHeaderWidgetIfPossible(new GameModeExtraRewardEventModuleData()), KalnVisuals.WhereToFindUtilHeroReleaseEventPrefab,
                    KalnVisuals.GetSpritePrefabReference(), KalnVisuals.GetCompositeSpritePrefabReference(), KalnVisuals.GetCampaignStageAsset(CampaignType.Elite, "c2", 1),
                });
            Assert.Equal([Color.White, Color.Black, visuals.FallbackCampaignBottomColors.Primary], new[] { ("c1", 1), ("c1", 2), ("c2", 1) }.Select(it => KalnVisuals.GetCampaignColors(CampaignType.Elite, it.Item1, it.Item2).Primary));
        }
        finally
        {
            KalnVisuals.Init(former!, []);
        }
    }

    /// <summary>Whatever it leaves out is drawn.</summary>
    [Fact]
    public void WhatTheCatalogueHasIsWhatIsSeen()
    {
        using World world = new(new(100, 100));
        // The prefix marks what comes from the catalogue, so a drawn picture that happens to be
        // called gems or hp cannot pass for it.
        Sprite Named(string name) => new(new(1, 1), default, default) { Name = $"own {name}" };
        IdToSprite[] Only(string id) => [new() { Id = id, Sprite = Named(id) }];
        // Maps with an id or key need just the one entry that is looked up. The large resource
        // sprites are found by position, so entry i is named after the resource with the value i.
        KalnVisualConfiguration visuals = new()
        {
            ConsumableSprites = Only("xpBookRare"), ItemStatSprites = Only("hp"), ItemSlotSprites = Only("I_Crit"), LargeStaminaSprites = Only("pvp"), FactionCoinsSprites = Only("Vuo"), SimpleFactionIcons = Only("Vuo"),
            MedalSpriteMap = [new() { Key = Medal.Gold, Value = Named("medal") }], UnitEffectSpriteMap = [new() { Key = EffectType.Fire, Value = Named("fire") }], _largeResourceSpriteMap = [.. Enumerable.Range(0, 60).Select(i => Named($"{(ResourceType)i}"))],
        };
        (string? Seen, string Own)[] Look() =>
        [
            (RewardWidget.PictureOf(Reward.ForXpBook("xpBookRare", 1)).Sprite.Name, "xpBookRare"), (RewardWidget.PictureOf(Reward.ForResource(ResourceType.gems, 1)).Sprite.Name, "gems"),
            (RewardWidget.PictureOf(Reward.ForResource(ResourceCategory.FactionCoins, "Vuo", 1)).Sprite.Name, "Vuo"), (RewardWidget.PictureOf(Reward.ForStamina("pvp", 1)).Sprite.Name, "pvp"),
            (KalnVisuals.ItemStatSign(new("hp")).Sprite?.Name, "hp"), (KalnVisuals.ItemSlotSprite(ItemType.I_Crit)?.Name, "I_Crit"), (RewardWidget.SignOf(Medal.Gold).Sprite?.Name, "medal"),
            (KalnVisuals.FindSprite("simple_faction_Vuo")?.Name, "Vuo"), (TileInfoBarData.Create("Shrub", false, [EffectType.Fire], 0, new(), static _ => null).TileTraits[0].Sprite.Name, "fire"),
        ];
        var former = KalnVisuals.Configuration;
        // Look asks anew at each call, and this first run is under the former configuration, where
        // no picture may come from the new catalogue. The difference in the second run is then the
        // work of Init.
        Assert.All(Look(), static it => Assert.NotEqual($"own {it.Own}", it.Seen));
        KalnVisuals.Init(visuals, []);
        try
        {
            Assert.All(Look(), static it => Assert.Equal($"own {it.Own}", it.Seen));
            Assert.NotEqual("own xpBookRare", RewardWidget.PictureOf(Reward.ForXpBook("xpBookEpic", 1)).Sprite.Name);
        }
        finally
        {
            KalnVisuals.Init(former!, []);
        }
    }

    [Fact]
    public void TheMatchViewCountsTurnsAndLayersThatCoverTheBoard()
    {
        MatchView match = new(4);
        // Begins as true so that the test also fails if the callback is not run. The callback must
        // still see the match as not started, so the flag may change after the listeners are
        // called and not before.
        var startedWhenCalled = true;
        match.RegisterOnMatchStarted(() => startedWhenCalled = match.HasMatchStarted);
        match.MarkMatchAsStarted();
        Assert.Equal((false, true), (startedWhenCalled, match.HasMatchStarted));

        match.SetCurrentPlayer((EntityId)1, 1, true, false, false);
        match.SetCurrentPlayer((EntityId)2, 1, false, false, false);
        match.SetCurrentPlayer((EntityId)1, true, false, false);
        // Three calls make two turns: player 1 became current twice but has one turn to his name.
        // Player 3 was never current and gives 0 instead of an error.
        Assert.Equal((2, 1, 0), (match.AmountOfTurnsTotal, match.AmountOfTurnsStartedByCurrentPlayer, match.AmountOfTurnsStartedByPlayer((EntityId)3)));

        match.SetObscured();
        match.SetObscured();
        match.ResetObscured();
        // Layers are counted, not kept as a yes or no: two were set and one was taken back, so one
        // still covers the board.
        Assert.True(match.IsMatchObscured);
        match.UpdateMaxFixedArmorInBattle(3);
        Assert.Equal(4, match.GetFixedArmorScaleValue());
    }

    [Fact]
    public void TheViewClockKeepsTheSpeedOfTheBattle()
    {
        using World world = new(new(540, 960));
        world.Step(1);
        using FrameTimeQuery first = new();
        Clock.Scale = 2;
        world.Step(0.1f);
        using FrameTimeQuery second = new();
        // A query starts at the unscaled seconds run so far and then adds scaled time. The first
        // starts at 1 and gains 0.1 times 2, which is 1.2; the second starts after that step, at
        // 1.1.
        Assert.Equal("1.2 1.1", Times());
        Assert.Single(SceneObject.FindAll<CallbackGameObject>());
        // A disposed query keeps its last value of 1.2, while the other goes on from 1.1 to 1.3.
        // The object that both share must therefore survive this call.
        first.Dispose();
        world.Step(0.1f);
        Assert.Equal("1.2 1.3", Times());

        string Times() => $"{first.SecondsSinceAppStart():0.##} {second.SecondsSinceAppStart():0.##}";
    }

    [Fact]
    public void TheCatalogueKeepsTheFirstOfEqualUnitsAndSharesConversations()
    {
        KalnUnitType hero = new() { unitId = "hero", isReady = true };
        // The null entry is skipped and the second hero dropped. Of the two heroes the first alone
        // is ready, so IsUnitReleasable tells which one was kept.
        KalnUniverse universe = new() { Units = [hero, null, new() { unitId = "hero" }, new() { unitId = "beast" }] };
        Assert.Equal(["hero", "beast"], universe.ConfiguredUnitIds);
        Assert.True(universe.IsUnitReleasable("hero") && !universe.IsUnitReleasable("beast") && !universe.IsUnitReleasable("nobody"));

        Dialog Borrow(string from) => new() { conversationSource = TutorialConversationSource.FromOtherTutorial, conversationSourceTutorialId = from };
        universe.Tutorials = [new() { id = "first", modals = [new() { dialog = Borrow("fromConfig") }, new() { dialog = Borrow("unknown") }] }];
        // Tutorials from the argument follow the universe's own, so fromConfig lands at index 1.
        // Borrowed conversations are looked up there as well: the first dialog gets the hero's
        // line, and an unknown source gives an empty conversation instead of an exception.
        var tutorials = universe.GetTutorials(new() { ["fromConfig"] = [new() { nameKey = "Units/hero", isBeforeDeploy = true }] });
        Assert.Equal("Units/hero", Assert.Single(tutorials[0].modals[0].dialog.GetConversation()).NameLocalizationKey);
        Assert.Empty(tutorials[0].modals[1].dialog.GetConversation());
        Assert.True(tutorials[1].modals[0].isBeforeDeploy);
    }

    [Fact]
    public void AssetIdsArePlainTextsInJson()
    {
        // Json.NET treats dictionary keys in another way than values, so ids are tried in both
        // places.
        Dictionary<UnitAssetId, UnitStageAssetId> ids = new() { [new("Abc")] = new("") };
        var json = JsonConvert.SerializeObject(ids);
        Assert.Equal("""{"Abc":""}""", json);
        Assert.Equal(ids, JsonConvert.DeserializeObject<Dictionary<UnitAssetId, UnitStageAssetId>>(json));
        // The cast picks Equals(object), where two kinds of id must differ even when their text is
        // equal.
        Assert.False(new UnitAssetId("a").Equals((object)new UnitStageAssetId("a")));
    }

    /// <summary>
    /// 1000 to 500 makes two pixels to a unit, hence the halving and doubling. A line of 0.2 pixels
    /// grows to a whole one, and halves go to the even number: 2.5 becomes 2 and 3.5 becomes 4.
    /// </summary>
    [Theory]
    [InlineData(0.2f, 1), InlineData(2.5f, 2), InlineData(3.5f, 4)]
    public void DividersCoverWholePixels(float pixels, float expected) =>
        Assert.Equal(expected, UiUtils.CalculateObjectSizeForPixelPerfectRendering(pixels / 2, 1000, 500, 1) * 2);

    [Fact]
    public void ARectangleIsMovedBackInside()
    {
        using World world = new(new(100, 100));
        // Half of 100 less half of 20 lets the inner centre move 40 in each direction. From (60,
        // -70) it is brought to (40, -40), while (10, 5) is inside and stays.
        RectTransform outer = new SceneObject("outer", typeof(RectTransform)).RectTransform(100, 100), inner = new SceneObject("inner").RectTransform(20, 20);
        inner.SetParent(outer, false);
        foreach (var (start, end) in new (Vector2, Vector2)[] { (new(60, -70), new(40, -40)), (new(10, 5), new(10, 5)) })
        {
            inner.AnchoredPosition = start;
            UiUtils.RestrictRectIntoRect(inner, outer);
            Assert.Equal(end, inner.AnchoredPosition);
        }
    }

    [Fact]
    public void TheChosenProxySetsUpTheCamera()
    {
        using World world = new(new(100, 100));
        var globals = new SceneObject("globals").Add<Globals>();
        var camera = new SceneObject("camera", typeof(Camera)).Add<BaseCamera>();
        globals.baseCamera = camera;
        CameraProxy Proxy(int priority, float size, bool everyFrame)
        {
            var proxy = new SceneObject("proxy").Add<CameraProxy>();
            (proxy.Priority, proxy.OrthographicSize, proxy.updateSettingsEveryFrame, proxy.autoEnable) = (priority, size, everyFrame, true);
            return proxy;
        }
        var first = Proxy(1, 10, true);
        var higher = Proxy(2, 20, false);
        world.Step();
        Assert.Equal(20, camera.Camera.Size);
        // This must not reach the camera: the proxy does not update every frame, so its settings
        // were taken once, when it was chosen.
        higher.OrthographicSize = 25;
        world.Step();
        Assert.Equal(20, camera.Camera.Size);
        higher.SceneObject.SetActive(false);
        world.Step();
        Assert.Equal(10, camera.Camera.Size);

        // Among equals, whoever has it keeps it.
        Proxy(1, 30, true);
        // Hands the camera to the new proxy of equal priority. When first comes back it must not
        // win the camera again, so the size stays at 30 and does not return to 10.
        first.SceneObject.SetActive(false);
        world.Step();
        first.SceneObject.SetActive(true);
        world.Step();
        Assert.Equal(30, camera.Camera.Size);

        // What lies over it shares its part of the window.
        var overlay = new SceneObject("overlay").Add<Camera>();
        camera.AddToCameraStack(overlay);
        Assert.Equal([overlay], camera.GetCameraStack());
        // The viewport has to be passed on to the cameras in the stack, or the overlay would cover
        // another part of the window.
        camera.SetViewport(new(0.2f, 0, 0.6f, 1));
        Assert.Equal((0.6f, 0.6f), (camera.Camera.Viewport.Width, overlay.Viewport.Width));
        camera.RemoveFromCameraStack(overlay);
        Assert.Empty(camera.GetCameraStack());
        camera.Camera.Background = Color.White;
        camera.ResetBackgroundColor();
        Assert.Equal(Color.Black, camera.Camera.Background);

        // Laid over another one, it shares that one's.
        var lowest = new SceneObject("lowest").Add<Camera>();
        // Priority 3 beats the other proxies, and the overlay type lays the camera itself over
        // lowest. SetViewport must then reach downwards, to the camera below.
        var over = Proxy(3, 10, true);
        (over.renderType, over.newBaseCamera) = (CameraType.Overlay, lowest);
        world.Step();
        world.Step();
        camera.SetViewport(new(0.3f, 0, 0.4f, 1));
        Assert.Equal((0.4f, 0.4f), (lowest.Viewport.Width, camera.Camera.Viewport.Width));
    }
}

internal static class RectExtensions
{
    /// <summary>
    /// Takes the transform that the object has or adds one, so it serves outer, made with one, as
    /// well as inner, made without. It sets the size and leaves anchors and position alone.
    /// </summary>
    public static RectTransform RectTransform(this SceneObject o, float width, float height)
    {
        var rect = o.GetOrAddComponent<RectTransform>();
        rect.SizeDelta = new(width, height);
        return rect;
    }
}
