/*
 * Tests the short texts that FlyoutManager lets rise over controls and over the board: how many
 * show at once, where they stand, what they are drawn above and when they go. A test triggers Show
 * methods of the manager, lets time pass with World.Wait and then looks for active PoolableFlyout
 * objects in the scene. Flyouts are pooled, so inactive ones must be left out of each count. Tests
 * about the board call SetupBattle with a camera before they show anything.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class FlyoutTests : IDisposable
{
    /// <summary>
    /// The world and the manager are not readonly because WhatIsSaidOfAButtonStandsOverIt replaces
    /// both to get another window size. Initializers run in the order of the fields, so the world
    /// exists before the manager is created in it.
    /// </summary>
    private World _world = new(new(540, 960));
    private FlyoutManager _flyouts = FlyoutManager.Create();

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// The terms of the flyouts that are visible right now. The order in which they are found means
    /// nothing, so whoever compares several has to sort them.
    /// </summary>
    private static string[] Shown => [.. SceneObject.FindAll<PoolableFlyout>().Where(it => it.ActiveAndEnabled).Select(it => it.Text.Term)];

    [Fact]
    public void EachControlAnswersOnceAndAtMostThreeDo()
    {
        var canvas = new SceneObject("Canvas", typeof(Canvas), typeof(Raycaster));
        var controls = Enumerable.Range(0, 4).Select(i => Pieces.At(Pieces.Act("", "button", canvas, () => { }), Align.UpperCenter, 0, -i * 260, 100, 100).SceneObject).ToArray();
        // Eight calls for four controls leave three flyouts: the second call for a control adds
        // nothing, and the fourth control comes when three are already there.
        foreach (var (i, control) in controls.Index())
            for (var again = 0; again < 2; again++) _flyouts.ShowGenericMessage($"UI/Message{i}", control);
        Assert.Equal(["UI/Message0", "UI/Message1", "UI/Message2"], Shown.Order());

        // They go with the next tap, and make room.
        Devices.Simulate(new Finger(0, new(270, 5), TouchPhase.Began));
        // The flyouts need a moment to disappear after the tap.
        _world.Wait(0.6f);
        Assert.Empty(Shown);
        _flyouts.ShowGenericMessage("UI/Message3", controls[3]);
        Assert.Equal(["UI/Message3"], Shown);
    }

    [Fact]
    public void LongWordsStayInTheWindow()
    {
        _flyouts.ShowGenericMessage(text => text.SetRawText("This machine was so slow that all graphics are much plainer now"), default(Vector3));
        var words = SceneObject.FindAll<PoolableFlyout>().Single().OnScreen;
        Assert.InRange(words.Width, 500, 540);
        // With the left edge between 0 and 540 minus the width, the right edge cannot pass 540
        // either.
        Assert.InRange(words.Min.X, 0, 540 - words.Width);
    }

    [Fact]
    public void WhoeverTriesTheSameAgainIsToldOnce()
    {
        _flyouts.SetupBattle(new SceneObject("Camera").Add<Camera>());
        // Each pair is a place and the number of flyouts expected after it. Repeating x = 0 adds
        // none, x = 3 adds the second, and going back to x = 0 still finds the first one there.
        foreach (var (at, count) in ((float, int)[])[(0, 1), (0, 1), (3, 2), (0, 2)])
        {
            _flyouts.ShowOutOfRange(new(at, 0, 0));
            _world.Wait(0.2f);
            Assert.Equal(count, Shown.Length);
        }
        // Another kind of message is no repetition, even at a place that already has one.
        _flyouts.ShowEnemyTurn(default);
        Assert.Equal(3, Shown.Length);
    }

    [Fact]
    public void OnlyTheFirstBlowIsToldExactlyOverItsUnit()
    {
        _flyouts.SetupBattle(new SceneObject("Camera").Add<Camera>());
        Vector3 at = new(3, 2, 5);
        // The name of the ability stands elsewhere.
        _flyouts.ShowAbility(at, "ScytheOfDust", isActive: true);
        Assert.Equal(at, _flyouts.RandomizeBattleFlyoutPositionIfNecessary(at));
        // The signs of the offset on x and z after each blow. The four corners are taken in a
        // fixed order, and the fifth blow begins again with the first corner.
        foreach (var (x, z) in ((int, int)[])[(1, -1), (-1, -1), (1, 1), (-1, 1), (1, -1)])
        {
            _flyouts.ShowHpAndArmorAndShieldChange(5, 0, 0, at, false, false, false, null);
            var place = _flyouts.RandomizeBattleFlyoutPositionIfNecessary(at);
            Assert.Equal(0, place.Y);
            // Multiplying by the expected sign makes the offset positive, so one range checks both
            // its direction and its size of 0.5 to 1.5.
            Assert.InRange((place.X - at.X) * x, 0.5f, 1.5f);
            Assert.InRange((place.Z - at.Z) * z, 0.5f, 1.5f);
        }
        // Nothing to tell takes no place.
        _flyouts.ShowHpAndArmorAndShieldChange(0, 0, 0, at, false, false, false, null);
        // The name of the ability and five blows make six; the call with three zeros has added
        // nothing.
        Assert.Equal(6, SceneObject.FindAll<PoolableFlyout>().Count(it => it.ActiveAndEnabled));
    }

    /// <summary>Whichever of the two comes first, the word and its number are one text.</summary>
    [Theory, InlineData(true), InlineData(false)]
    public void ASpecialBlowIsNamedByItsNumber(bool isWordFirst)
    {
        _flyouts.SetupBattle(new SceneObject("Camera").Add<Camera>());
        if (isWordFirst) _flyouts.ShowCriticalAttack(default);
        _flyouts.ShowHpAndArmorAndShieldChange(5, 0, 0, default, false, false, false, null);
        if (!isWordFirst) _flyouts.ShowCriticalAttack(default);
        // Finding exactly one active flyout shows that the word did not get a bubble of its own.
        var number = Assert.IsType<DamageHud>(Assert.Single(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled));
        Assert.Equal("UI/BattleFlyout_Crit", number.BlowText.Term);
        Assert.True(number.TellsBlow);

        // The next number of the same plate has nothing to name.
        _world.Wait(2);
        // The check below looks at the same object as before, so a word left over from its last
        // use would be noticed.
        _flyouts.ShowHpAndArmorAndShieldChange(5, 0, 0, default, false, false, false, null);
        Assert.False(number.TellsBlow);
    }

    /// <summary>Four bubbles that say the same would hide the four who fell.</summary>
    [Fact]
    public void WordsAboutOnePlaceComeOneAfterTheOther()
    {
        _flyouts.SetupBattle(new SceneObject("Camera").Add<Camera>());
        // The places 0 to 3 are near enough to share one bubble, while 9 is far enough away for
        // its own.
        for (var i = 0; i < 4; i++) _flyouts.ShowOverkillAttack(new(i, 0, 0));
        Assert.Single(Shown);
        _flyouts.ShowOverkillAttack(new(9, 0, 0));
        Assert.Equal(2, Shown.Length);
        _world.Wait(2);

        foreach (var ability in (string[])["ScytheOfDust", "LivingLightning"]) _flyouts.ShowAbility(default, ability, isActive: true);
        // The second name waits until the first has gone. After another 1.1 seconds there is still
        // one name, but a different one.
        var first = Assert.Single(Named());
        _world.Wait(1.1f);
        Assert.NotEqual(first, Assert.Single(Named()));

        static IEnumerable<string> Named() => SceneObject.FindAll<LocalizedTextImageFlyout>().Where(it => it.ActiveAndEnabled).Select(it => it.Label.Text);
    }

    [Fact]
    public void PopupsCoverWhatIsSaidOfTheBoardButNotTheirOwnAnswers()
    {
        // Flyouts of the board have to be sorted below this order, answers to taps at or above it.
        const int popups = 860;
        _flyouts.SetupBattle(new SceneObject("Camera").Add<Camera>());
        // The same flyout serves both.
        foreach (var isOfBoard in (bool[])[true, false, true])
        {
            // Going from board to message and back shows that the order is set on each use and not
            // kept from the one before.
            if (isOfBoard) _flyouts.ShowEnemyTurn(default);
            else _flyouts.ShowGenericMessage("UI/Message", Vector3.Zero);
            var flyout = Assert.Single(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled);
            Assert.Equal(isOfBoard, flyout.GetInParents<Canvas>()!.SortingOrder < popups);
            _world.Wait(3);
        }
        // One popup may have opened over many others.
        var popup = new SceneObject("Canvas", typeof(Canvas));
        popup.Get<Canvas>()!.SortingOrder = 978;
        _flyouts.ShowGenericMessage("UI/Message", Pieces.At(Shape.New<RectTransform>("Field", "", popup), Align.MiddleCenter, 0, 0, 100, 100).SceneObject);
        // The message belongs to a field on a canvas of order 978, so it has to rise above that
        // and not just above the usual popups.
        Assert.InRange(_flyouts.Get<Canvas>()!.SortingOrder, 979, 999);
    }

    /// <summary>The battle's camera sees no buttons.</summary>
    [Theory, InlineData(540, 960), InlineData(1600, 900)]
    public void WhatIsSaidOfAButtonStandsOverIt(int width, int height)
    {
        // The world made by the initializer has the wrong size and has to go before the next one
        // is created. The manager belonged to it, so it is created anew, too.
        _world.Dispose();
        (_world, _flyouts) = (new(new(width, height)), FlyoutManager.Create());
        _flyouts.SetupBattle(new SceneObject("Camera").Add<Camera>());
        var hud = Pieces.Layer("Hud");
        BattleShape.Scale(hud.Get<CanvasScaler>()!);
        var button = Pieces.At(Pieces.Act("", "button", hud, () => { }), Align.LowerLeft, 200, 100, 100, 100).RectTransform;
        foreach (var show in (Action<Vector3>[])
            [at => _flyouts.ShowAmmoReductionFlyout(at, 3), at => _flyouts.ShowResource(ResourceType.gold, 12, at), at => _flyouts.ShowNoTargetsInfRange(at, forHudUi: true), at => _flyouts.ShowGenericMessage("UI/Message", at)])
        {
            show(button.ToWorld(new(button.Rect.Center, 0)));
            _world.Wait(0.2f);
            var (place, words) = (button.OnScreen(), Assert.Single(SceneObject.FindAll<PoolableFlyout>(), it => it.ActiveAndEnabled).OnScreen);
            // The words may begin anywhere from the middle of the button to 60 above its upper
            // edge.
            Assert.InRange(words.Min.Y, place.Center.Y, place.Max.Y + 60);
            Assert.InRange(place.Center.X, words.Min.X, words.Max.X);
            // Lets the flyout vanish, since the next round expects to find a single one.
            _world.Wait(3);
        }
    }

    [Fact]
    public void WhatABattleTellsGoesWithIt()
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        _flyouts.SetupBattle(camera);
        // Three messages for one place come one after the other: one is visible at first, two
        // after about 0.6 seconds, and the third is still waiting when the camera is destroyed.
        for (var level = 1; level <= 3; level++) _flyouts.ShowEffectLevelIncreased(default, EffectType.Vastreel, level);
        _world.Wait(0.1f);
        Assert.Single(Shown);
        // An effect without a name of its own is called like its ability.
        Assert.DoesNotContain(SceneObject.FindAll<PoolableFlyout>().Where(it => it.ActiveAndEnabled).SelectMany(it => it.GetInChildren<TextLabel>()), it => it.Text.StartsWith(" +", StringComparison.Ordinal));
        _world.Wait(0.5f);
        Assert.Equal(2, Shown.Length);
        EngineObject.DestroyNow(camera.SceneObject);
        _world.Wait(0.1f);
        Assert.Empty(Shown);
        // The waiting third message must not turn up later either.
        _world.Wait();
        Assert.Empty(Shown);
    }
}
