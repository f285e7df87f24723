/*
 * Checks the hud above a unit: its bars, shield, armour, effect icons and the plate that forecasts
 * a blow. The constructor takes one hud from a container in a fresh world, and most tests give it
 * members and health, change something, and read back anchors, texts and active signs. Fills,
 * Sections and Fill turn the bars into short strings of shares. Where places matter, Stand puts
 * two units before a camera and lets frames pass.
 */
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient.Tests;

/// <summary>The bars of units, on a screen where a canvas unit is a pixel.</summary>
public sealed class UnitHudTests : IDisposable
{
    private readonly World _world = new(new(1080, 1920));
    private readonly KalnUnitHud _hud;

    public UnitHudTests()
    {
        WidgetPool widgets = new();
        _hud = new Menu<KalnUnitHudsContainer>(container => container.Init(widgets)).Get()!.GetNewUnitHud(0);
    }

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// Of 23 health in five members the first three hold 5 and the last two 4. With 14 left the
    /// first two are full, the third has 4 of 5, which is 0.8, and the others show the least length
    /// of 0.03.
    /// </summary>
    [Theory]
    [InlineData(1, 100, 60, "0.6")]
    [InlineData(1, 100, 0, "0.03")]                         // never looks empty
    [InlineData(5, 23, 14, "1 1 0.8 0.03 0.03")]            // the first hold what cannot be shared evenly, the last empties first
    [InlineData(2, 3, 2, "1 0.03")]
    [InlineData(3, 2, 2, "1 1 0.03")]                       // more members than health
    public void BarsShowWhatIsLeft(int members, int max, int left, string fills)
    {
        // The members are set first, because InitHealth shares the health among them.
        _hud.InitNumMembers(members);
        _hud.InitHealth(max, true);
        _hud.ChangeRemainingHealth(left);
        Assert.Equal(fills, Fills(section => section._foregroundBar));
    }

    [Fact]
    public void ALightRunsAroundTheBarOfWhoeverIsNearlyDead()
    {
        _hud.InitNumMembers(1);
        _hud.InitHealth(100, true);
        // The light burns from a quarter of the health downwards: not yet at 26 of 100, but at 25
        // and at 1. At 0 it is out again, as there is nothing left to warn of.
        Assert.Equal("False False True True False", string.Join(' ', new[] { 100, 26, 25, 1, 0 }.Select(left =>
        {
            _hud.ChangeRemainingHealth(left);
            return _hud.healthBar._bar._alarm!.SceneObject.ActiveSelf;
        })));
    }

    [Fact]
    public void OfACaptiveOnlyTheTurnsOfItsCageAreTold()
    {
        _hud.ShowRank(isBoss: true, isLeader: false);
        _hud.InitShield(50);
        _hud.UpdateRemainingShieldTurns(3);
        // The three values are the number of turns, whether its sign is seen, and whether that of
        // the boss is. A hostile shield covers the boss sign, a friendly one leaves it.
        Assert.Equal(("3", true, false), Read());
        _hud.UpdateShieldIsFriendly(true);
        Assert.Equal(("3", true, true), Read());
        _hud.UpdateShieldIsFriendly(false);
        // With the shield gone the turns vanish and the boss sign returns, although nobody calls
        // ShowRank again.
        _hud.ChangeRemainingShield(0);
        Assert.Equal((false, true), (_hud.TurnsSign.ActiveSelf, _hud.BossSign.ActiveSelf));

        (string?, bool, bool) Read() => (_hud.shieldBar._remainingTurnsLabel?.Text, _hud.TurnsSign.ActiveSelf, _hud.BossSign.ActiveSelf);
    }

    [Theory]
    [InlineData(1, 19, 0)]
    [InlineData(1, 35, 2)]
    [InlineData(1, 500, 19)]
    [InlineData(4, 500, 16)]
    public void BarsAreCutIntoSteps(int members, int max, int lines)
    {
        _hud.InitNumMembers(members);
        // The bar starts with twice the health, so lines cut for the old maximum would be counted
        // too if UpdateMaxHealth left them there.
        _hud.InitHealth(max * 2, true);
        _hud.UpdateMaxHealth(max);
        Assert.Equal(lines, _hud.GetInChildren<HealthBarSegment>().Length);
    }

    /// <summary>Above units taps belong to the board, so an icon without an owner hears none.</summary>
    [Fact]
    public void AnIconTellsItsOwnerWhichEffectWasTapped()
    {
        WidgetPool widgets = new();
        var icon = widgets.GetInstance(GuiId.GameHud, widgets.GetTemplate<KalnUnitInfoBarUnitEffectIcon>(90, 90), Pieces.Layer("Place").Transform);
        List<string> told = [];
        // The same icon is shown twice, first without level and owner, then with both. The second
        // call must therefore replace all that the first has set.
        foreach (var (level, owner) in new (int?, Action<KalnUnitInfoBarUnitEffectIcon>?)[] { (null, null), (3, it => told.Add($"{it.UnitEffect} {it.EffectIds!.Single()}")) })
        {
            icon.Show(EffectType.Stunned, level, (EntityId)7, owner);
            EventRouter.TapAt(icon.RectTransform.OnScreen().Center);
            // Without a level the interpolated text is empty, and the label must be empty and its
            // container hidden.
            Assert.Equal((level != null, $"{level}"), (icon.TraitLevelContainer.ActiveSelf, icon.TraitLevelLabel.Text));
        }
        // Two taps were made but one is told, so the first went unheard.
        Assert.Equal(["Stunned 7"], told);
    }

    [Theory, InlineData(DamageType.Physical, "gold"), InlineData(DamageType.Magical, "violet+25"), InlineData(DamageType.Universal, "green+10")]
    public void EachKindOfArmourHasItsColour(DamageType type, string colour)
    {
        _hud.InitNumMembers(1);
        _hud.InitArmor(20, type);
        // The colour is looked up by its name in the theme, so the test holds when the theme
        // changes its shade.
        Assert.Equal(Theme.Color(colour), _hud.armorBar._bar._foregroundBar.Color);
    }

    [Fact]
    public void OnlyAHostileShieldHidesWhatLiesBehind()
    {
        _hud.InitNumMembers(1);
        _hud.InitHealth(100, true);
        _hud.InitArmor(20, DamageType.Physical);
        Assert.Equal("health armor", Shown());
        // A new shield counts as hostile until UpdateShieldIsFriendly says otherwise, so the other
        // bars go at once.
        _hud.InitShield(50);
        Assert.Equal("shield", Shown());
        _hud.UpdateShieldIsFriendly(true);
        Assert.Equal("health armor shield", Shown());
        // The shield turns hostile again before it is emptied. Health and armour thus come back
        // because it is gone, not because it was a friend's.
        _hud.UpdateShieldIsFriendly(false);
        _hud.ChangeRemainingShield(0);
        Assert.Equal("health armor", Shown());

        string Shown() => string.Join(' ', new (string, Behaviour)[] { ("health", _hud.healthBar), ("armor", _hud.armorBar), ("shield", _hud.shieldBar) }
            .Where(bar => bar.Item2.SceneObject.ActiveSelf).Select(bar => bar.Item1));
    }

    [Fact]
    public void APredictionStaysUntilItIsHidden()
    {
        _hud.InitNumMembers(1);
        _hud.InitHealth(100, false);
        _hud.ChangeRemainingHealth(80);
        MinMaxDamage damage = new(20, 30);
        _hud.ShowPrediction(new() { CurrentHealth = 80, DefaultScenario = new(100, new(damage, default, default)), BlockScenarios = [], AccurateHealthDamage = damage });
        var bar = _hud.healthBar._bar;
        // Of 100 health 80 are there: the background keeps these 0.8, the middle shows 0.6 after
        // the least damage of 20, and the foreground 0.5 after the most, 30.
        Assert.Equal((0.8f, 0.6f, 0.5f), (Fill(bar._backgroundBar), Fill(bar._middleBar), Fill(bar._foregroundBar)));
        Assert.Equal(("20–30", false), (_hud.damageText.Text, _hud.GuaranteedKillIndicator.ActiveSelf));

        // The real health changes while the prediction is up. The bar must not follow until
        // HidePrediction, and then shows 15 of 100 without another call.
        _hud.ChangeRemainingHealth(15);
        Assert.Equal(0.5f, Fill(bar._foregroundBar));
        _hud.HidePrediction();
        Assert.Equal((0.15f, false), (Fill(bar._foregroundBar), bar._backgroundBar.SceneObject.ActiveSelf));
    }

    /// <summary>The last member dies at least, and the one before may be hurt.</summary>
    [Fact]
    public void APredictionForASquadTellsWhatEachMemberMayLose()
    {
        _hud.InitNumMembers(3);
        _hud.InitHealth(30, false);
        _hud.ShowForecast(new(default, 30, 0, 12, 18, false) { OfHealth = (12, 18) }, PredictionReach.AtOnce);
        // Each member has 10. The least damage of 12 takes all from the last and 2 from the middle
        // one, which leaves 0.8; the most, 18, takes 8 and leaves 0.2. A forecast may go down to
        // 0, where an emptied bar would keep 0.03.
        Assert.Equal(("1 1 1", "1 0.8 0", "1 0.2 0"), (Fills(section => section._backgroundBar), Fills(section => section._middleBar), Fills(section => section._foregroundBar)));
    }

    /// <summary>"0–80" would say neither what to expect nor why it may fail.</summary>
    [Theory, InlineData(58, 0, "58", true), InlineData(70, 0, "60–70", true), InlineData(200, 0, "60–80", true), InlineData(200, 10, "60–80", true), InlineData(200, 0, "0–80", false, 5)]
    public void ABlockIsToldByItsChanceWhereThatHasRoom(int health, int critical, string damage, bool isTold, int shield = 0)
    {
        _hud.InitHealth(200, false);
        _hud.ShowPrediction(
            new() { CurrentHealth = health, CurrentShield = shield, DefaultScenario = new(75, new(new(60, 80), default, new(shield, shield))), BlockScenarios = [new(25, default)] }, criticalChance: critical);
        // Damage of 60 to 80 is capped by the health: 58 gives "58", and 70 gives "60–70". The
        // kill sign stays off even at 58, since one blow in four is blocked. With a shield the
        // block is not told, and the range begins at 0.
        Assert.Equal((damage, isTold, false), Read());
        _hud.HidePrediction();
        // The same blow is now given as a forecast. Its range begins at 0 for the block, and the
        // least without a block is passed beside it, so both ways must lead to the same plate.
        var (least, most) = (Math.Min(health, 60), Math.Min(health, 80));
        _hud.ShowForecast(
            new(default, health, shield, 0, most + shield, false) { OfHealth = (0, most), OfShield = (shield, shield), LeastUnlessBlocked = least }, PredictionReach.AtOnce, isEnemy: true, critical, blockChance: 25);
        Assert.Equal((damage, isTold, false), Read());

        (string, bool, bool) Read() => (_hud.damageText.Text, _hud.BlockSign.ActiveSelf && _hud.chanceText.Text == "25%", _hud.GuaranteedKillIndicator.ActiveSelf);
    }

    [Theory, InlineData(0, 0, 60, 80, "0", "60–80"), InlineData(5, 20, 90, 90, "5–20", "90"), InlineData(20, 30, 0, 0, "20–30", null)]
    public void WhatAShieldTakesIsToldApartFromHealth(int least, int most, int leastOfShield, int mostOfShield, string health, string? shield)
    {
        _hud.InitHealth(100, false);
        _hud.InitShield(90);
        _hud.ShowPrediction(new() { CurrentHealth = 100, CurrentShield = 90, DefaultScenario = new(100, new(new(least, most), default, new(leastOfShield, mostOfShield))), BlockScenarios = [] });
        // Equal ends make one number, such as "90". If the shield takes nothing its sign stays
        // off, which Read gives as null, while health that loses nothing is still told as "0".
        Assert.Equal((health, shield), Read());
        _hud.HidePrediction();
        // The forecast takes the sum of both parts, here 5 + 90 to 20 + 90 in the second case, and
        // the shares of health and shield apart.
        _hud.ShowForecast(new(default, 100, 90, least + leastOfShield, most + mostOfShield, false) { OfHealth = (least, most), OfShield = (leastOfShield, mostOfShield) }, PredictionReach.Asks);
        Assert.Equal((health, shield), Read());

        (string, string?) Read() => (_hud.damageText.Text, _hud.ShieldSign.ActiveSelf ? _hud.shieldText.Text : null);
    }

    /// <summary>Nobody strikes a friend, or heals an enemy, because the plate looked like another one.</summary>
    [Theory]
    [InlineData(20, 30, true, PredictionReach.AtOnce, "20–30 forecast.now")]
    [InlineData(20, 30, false, PredictionReach.HurtsOwn, "20–30 warning forecast.own")]
    [InlineData(-30, -20, false, PredictionReach.AtOnce, "20–30 help forecast.help")]
    [InlineData(0, 0, false, PredictionReach.AtOnce, "help forecast.help")]
    [InlineData(0, 0, true, PredictionReach.AtOnce, "weaken forecast.now")]
    [InlineData(90, 120, true, PredictionReach.AtOnce, "80 kills forecast.now")]
    [InlineData(60, 120, true, PredictionReach.AtOnce, "60–80 physical 25% forecast.now")]
    public void ThePlateTellsHelpFromHarm(int least, int most, bool isEnemy, PredictionReach reach, string expected)
    {
        _hud.InitHealth(100, false);
        // The unit has 80 left, so 90 to 120 becomes 80 to 80, a sure kill, and the critical
        // chance is not told. From 60 to 120 becomes 60 to 80, where the chance matters. Healing
        // is negative and clamps to 0, so its numbers can come only from the total.
        _hud.ShowForecast(new(default, 80, 0, least, most, true) { OfHealth = (Math.Clamp(least, 0, 80), Math.Clamp(most, 0, 80)) }, reach, isEnemy, criticalChance: most > 80 ? 25 : 0);
        // The special styles are asked for first, so the plain "forecast" is the answer only when
        // the plate has none of them.
        var (sign, style) = (_hud.damageTypeIcon, Array.Find(["forecast.now", "forecast.own", "forecast.help", "forecast"], _hud.PredictionPlate.HasStyle));
        var name = !sign.SceneObject.ActiveSelf ? "" : sign.Sprite == _hud.helpSprite ? "help" : sign.Sprite == _hud.weakenSprite ? "weaken" : sign.Sprite == _hud.warningSprite ? "warning" : "physical";
        string?[] told = [_hud.damageText.Text, name, _hud.GuaranteedKillIndicator.ActiveSelf ? "kills" : "", _hud.CriticalSign.ActiveSelf ? _hud.chanceText.Text : "", style];
        // Empty pieces are dropped, so the expected text names only what can be seen.
        Assert.Equal(expected, string.Join(' ', told.Where(it => it is { Length: > 0 })));
    }

    [Theory]
    [InlineData(10, 5, 0.5f, 0.333f, 0)]
    [InlineData(10, -4, 0.333f, 0, 0.4f)]
    [InlineData(0, 30, 1, 1, 0)]
    public void FixedArmourIsAsLongAsItsWorth(int value, int change, float length, float more, float less)
    {
        _hud.InitFixedArmor(value, 30);
        _hud.UpdateFixedArmor(value, change, 30);
        // The length is measured against 30. With 10 and a gain of 5 it is 15 of 30, and the gain
        // fills 5 of these 15, or 0.333. With a loss of 4 it stays 10 of 30, and the lost part
        // covers 4 of 10, or 0.4.
        Assert.Equal(length, _hud.fixedArmorBar._barContainer.SizeDelta.X / _hud.fixedArmorBar.RectTransform.SizeDelta.X, 0.01f);
        var buff = _hud.fixedArmorBarBuff;
        Assert.Equal((more, less), (Share(buff._positiveBuffImage), Share(buff._negativeBuffImage)));

        // The coloured part ends at the right, so its share is what lies beyond its left anchor.
        static float Share(Image part) => part.SceneObject.ActiveSelf ? MathF.Round(1 - part.RectTransform.AnchorMin.X, 3) : 0;
    }

    [Fact]
    public void TheBarsOfAFallenUnitServeTheNextOne()
    {
        _hud.InitNumMembers(3);
        _hud.InitHealth(90, true);
        _hud.HideHealthAndArmorBar(1);
        for (var i = 0; i < 30; i++) _world.Step(1 / 30f);
        Assert.Equal(0, _hud.healthAndArmorCanvasGroup.Alpha);
        // The hud goes back while it is faded out and had three members. Neither may remain, and
        // the full alpha must be there without a frame in between.
        _hud.ReturnToPool();

        _hud.InitNumMembers(1);
        _hud.InitHealth(50, true);
        Assert.Equal(1, _hud.healthAndArmorCanvasGroup.Alpha);
        Assert.False(_hud.groupUnitHealthBar.SceneObject.ActiveSelf);
    }

    /// <summary>Whoever leaps at an enemy stays on his tile, and only his head lies on the other's bars.</summary>
    [Fact]
    public void BarsHideBehindTheHeadOfWhoeverLeaps()
    {
        var head = Stand(new(4, 0, 0));
        Assert.Equal(1, _hud.WayGroup.Alpha);
        var rest = head.Position;
        // Only the head moves, close to the bars of the unit in the middle, while its own unit
        // stays. One frame is enough to hide the bars, but they get ten to return.
        head.Position = new(0, -1.2f, 10);
        _world.Step(1 / 30f);
        Assert.Equal(0, _hud.WayGroup.Alpha);
        head.Position = rest;
        for (var i = 0; i < 10; i++) _world.Step(1 / 30f);
        Assert.Equal(1, _hud.WayGroup.Alpha);
    }

    [Theory, InlineData(0.9f, -1), InlineData(-0.9f, 1), InlineData(4, 0)]
    public void AForecastGoesToTheSideWhereNobodyStands(float neighbour, int side)
    {
        Display.Size = new(1920, 1080);
        Stand(new(neighbour, -1.8f, 0));
        _hud.ShowForecast(new(default, 100, 0, 20, 30, true) { OfHealth = (20, 30) }, PredictionReach.AtOnce);
        _world.Step(1 / 30f);
        // A neighbour on the right sends the plate to the left, which is -1, and one on the left
        // to the right. At a distance of 4 nobody is in the way, and the plate stays in the
        // middle.
        Assert.Equal(side, MathF.Sign(_hud.PredictionPlate.RectTransform.AnchoredPosition.X));
    }

    /// <summary>Shows the unit in the middle, and a neighbour at this distance from it.</summary>
    /// <returns>The neighbour's head.</returns>
    private Transform Stand(Vector3 away)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        Place(_hud, new(0, 0, 10));
        // The neighbour's hud comes from the same container as the first one, and its distance is
        // added to the place of the first unit.
        var neighbour = Place(SceneObject.FindAll<KalnUnitHudsContainer>().First().GetNewUnitHud(0), new Vector3(0, 0, 10) + away);
        for (var i = 0; i < 3; i++) _world.Step(1 / 30f);
        return neighbour;

        Transform Place(KalnUnitHud it, Vector3 at)
        {
            // Unit and head are separate transforms at the same place, so a test can move the head
            // alone.
            var (unit, head) = (new SceneObject("Unit").Transform, new SceneObject("Head").Transform);
            (unit.Position, head.Position) = (at, at);
            it.Init(camera, unit, head);
            it.InitNumMembers(1);
            it.InitHealth(100, true);
            return head;
        }
    }

    /// <summary>
    /// Sections are sorted from left to right, so the strings do not depend on the order of the
    /// children.
    /// </summary>
    private IEnumerable<HealthBarWithPredictionSection> Sections() =>
        _hud.GetInChildren<HealthBarWithPredictionSection>().Where(section => section.SceneObject.ActiveInHierarchy).OrderBy(section => section.RectTransform.AnchoredPosition.X);

    private string Fills(Func<HealthBarWithPredictionSection, Image> bar) => string.Join(' ', Sections().Select(section => $"{Fill(bar(section)):0.##}"));

    /// <summary>
    /// A bar is as long as its right anchor says: 0.6 is three fifths of its parent.
    /// </summary>
    private static float Fill(Image bar) => bar.RectTransform.AnchorMax.X;
}
