/*
 * Plays tooltips through a simulated world: a test opens a page, sends finger or wheel input or
 * calls the tooltip manager, lets the world run, and then reads what is on screen. Input only
 * counts once the world has stepped, so each simulated event is followed by a step. Click and
 * TapWord both end in Drag, which sends a whole touch from start to lift. Several pages open a
 * tooltip by themselves, so tests that need a clean start hide it first. The world is the shared
 * state, and it has to exist before a page is begun.
 */
using Engine;
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class TooltipTests : IDisposable
{
    /// <summary>
    /// Not readonly, because tests for other window sizes put a new world here. xUnit makes a new
    /// instance of the class for each case, so every case begins with a world of 540 by 960.
    /// </summary>
    private World _world = new(new(540, 960));

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// One entry for each active tooltip, so its length tells how many are stacked. Inactive ones
    /// are filtered out because a closed tooltip may still be found in the scene.
    /// </summary>
    private static string[] Open => [.. SceneObject.FindAll<DynamicTooltip>().Where(it => it.ActiveAndEnabled).Select(it => it.Lines)];

    /// <summary>
    /// Each window size runs through five page states with nine positions each, which makes 45
    /// placements per case.
    /// </summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1280, 720)]
    [InlineData(1920, 400)]
    [InlineData(400, 900)]
    public void ATooltipIsWholeAndLeavesWhatItExplainsFree(int width, int height)
    {
        // The field initialiser has already made a world, so that one is disposed before it is
        // replaced. Dispose then only has the new one left to end.
        _world.Dispose();
        _world = new(new(width, height));
        foreach (var state in (string[])[TooltipsPage.Texts, TooltipsPage.Numbers, TooltipsPage.Unit, TooltipsPage.Wave, TooltipsPage.Many])
        {
            // Begin already opens the tooltip that is measured below; nothing in the loop over the
            // positions opens it again.
            var tooltips = (TooltipManager)new TooltipsPage().Begin(state).TooltipManager;
            _world.Wait(0.2f);
            var sign = (RectTransform)SceneObject.FindAll<TooltipSheet>().Last().GetInChildren<Explanation>()[0].Transform;
            // Wherever it stands: in the corners, at the edges and in the middle.
            foreach (var at in Enumerable.Range(0, 9))
            {
                (sign.AnchorMin, sign.AnchorMax, sign.Pivot) = (new(at % 3 * 0.5f, at / 3 * 0.5f), new(at % 3 * 0.5f, at / 3 * 0.5f), new(at % 3 * 0.5f, at / 3 * 0.5f));
                // The remainder of at by 3 gives the column and the quotient the row, both halved:
                // 5 becomes (1, 0.5), the middle of the right edge. As the pivot equals the
                // anchor, an offset of zero puts the sign flush against that edge and still inside
                // its parent.
                sign.AnchoredPosition = default;
                // The tooltip is open while the sign moves, so it needs this time to follow before
                // it is measured.
                _world.Wait(0.1f);
                var card = tooltips.GetCurrentTooltip()!.GetInChildren<Image>()[0].RectTransform.OnScreen();
                // The minimum height keeps a collapsed card from passing, since an empty one would
                // fit into any window.
                Assert.True(card.Min.X >= 0 && card.Min.Y >= 0 && card.Max.X <= width && card.Max.Y <= height && card.Height > 50, $"{state} at {at}: {card}");
                // Only the centre of the sign has to stay free; a card that overlaps its rim still
                // passes.
                Assert.False(card.Contains(sign.OnScreen().Center), $"{state} at {at} covers what it explains");
            }
            tooltips.HideCurrentTooltips(false);
            // The sheet has to be gone at once, or the search for the sheet of the next state
            // could find this one.
            SceneObject.FindAll<TooltipSheet>().ToList().ForEach(it => EngineObject.DestroyNow(it.SceneObject));
        }
    }

    [Fact]
    public void ALongTextHasTheWholeHeightOfAWideWindow()
    {
        _world.Dispose();
        _world = new(new(1280, 720));
        var tooltips = (TooltipManager)new TooltipsPage().Begin(TooltipsPage.Texts).TooltipManager;
        // The sign stands in the middle on purpose. A card of 600 or more in a window of 720 must
        // cross the middle height, so it cannot fit wholly above or below the sign.
        var sign = Pieces.At(SceneObject.FindAll<TooltipSheet>()[0].GetInChildren<Explanation>()[0], Align.MiddleCenter, 0, 0, 100, 100);
        tooltips.HideCurrentTooltips(false);
        // 900 words of five letters with their spaces are 5399 characters, meant to be more than
        // the card can show, so that its height reaches the limit and the mark for more text
        // appears.
        tooltips.ShowDescription(sign.SceneObject, ArrowPosition.Up, text => text.SetRawText(string.Join(' ', Enumerable.Repeat("words", 900))));
        _world.Wait(0.1f);
        Assert.InRange(tooltips.GetCurrentTooltip()!.GetInChildren<Image>()[0].RectTransform.OnScreen().Height, 600, 720);
        // It says that it goes on.
        Assert.Contains(tooltips.GetCurrentTooltip()!.GetInChildren<RectTransform>(), it => it.SceneObject.Name == "GoesOn");
    }

    [Fact]
    public void MarkedWordsOpenTooltipsOfTheirOwnOnTop()
    {
        var tooltips = (TooltipManager)new TooltipsPage().Begin(TooltipsPage.Unit).TooltipManager;
        _world.Wait();
        // Kept as the lower tooltip: the words are tapped in this one throughout, also while
        // another lies on top of it.
        var unit = tooltips.GetCurrentTooltip()!;
        TapWord(unit, "ability_tooltip:MightOfHeroes");
        Assert.Equal(2, Open.Length);
        Assert.Contains("Might", tooltips.GetCurrentTooltip()!.Lines);

        // Again closes only that one; so does another word, before it tells its own.
        TapWord(unit, "ability_tooltip:MightOfHeroes");
        Assert.Equal(unit, tooltips.GetCurrentTooltip());
        TapWord(unit, "ability_tooltip:MightOfHeroes");
        // Closes the upper tooltip by a call instead of a tap. The range ends with the current
        // tooltip itself, so the one below has to survive.
        tooltips.HideCurrentTooltips(untilIncluding: tooltips.GetCurrentTooltip(), untilExcluding: null, invokeOnTooltipsClosedOnceCallbacks: false);
        Assert.Equal(unit, tooltips.GetCurrentTooltip());
        TapWord(unit, "ability_tooltip:MartialApotheosis");
        TapWord(unit, "ability_tooltip:MightOfHeroes");
        // Still two and not three: the tooltip of the first word was closed before that of the
        // second opened.
        Assert.Equal(2, Open.Length);
        Assert.Contains("Might", tooltips.GetCurrentTooltip()!.Lines);
        // What the lower one explains closes both.
        var sign = SceneObject.FindAll<TooltipSheet>()[0].GetInChildren<Explanation>()[0].RectTransform.OnScreen().Center;
        Click(sign);
        Assert.Empty(Open);
        // The sign works as a switch: the tap before closed everything, so this one opens its
        // tooltip again, and only that one.
        Click(sign);
        Assert.Single(Open);
        // A point near a corner of the window, away from the sign, closes the tooltip without
        // opening another.
        Click(new(5, 955));
        Assert.Empty(Open);
    }

    /// <summary>The first tap on a marked word only explains it. The second one closes that, and goes on to what the text lies on.</summary>
    [Fact]
    public void ATapThatClosesAnExplanationMeansWhatLiesBelowAsWell()
    {
        var tooltips = new TooltipsPage().Begin(TooltipsPage.Many).TooltipManager;
        // The page begins with an open tooltip. Left there, it would take part in the first tap
        // and shift the whole sequence below.
        tooltips.HideCurrentTooltips(false);
        var presses = 0;
        // The label with the marked word belongs to the button, so one touch point concerns both,
        // and presses shows when the tap reached the button.
        var button = Pieces.At(Pieces.Act("Word", "button", SceneObject.FindAll<TooltipSheet>()[0], () => presses++), Align.UpperCenter, 0, 0, 300, 100);
        var label = button.GetInChildren<TextLabel>()[0];
        label.Text = ClickableTextLinks.Mark(ClickableTextType.tooltip, "UI/Unit_Stat_Description_Range", "Word");
        ClickableTextLinks.On(label);
        _world.Wait();
        // Each pair holds the state after one more tap on the same spot: the first opens and does
        // not press, the second closes and presses once, the third opens again and leaves the
        // count at one.
        foreach (var (isOpen, pressed) in ((bool, int)[])[(true, 0), (false, 1), (true, 1)])
        {
            Click(label.RectTransform.OnScreen().Center);
            Assert.Equal((isOpen, pressed), (tooltips.IsAnyTooltipOpen(), presses));
        }
    }

    [Fact]
    public void AFingerThatStaysReadsUntilItIsLifted()
    {
        var tooltips = new TooltipsPage().Begin(TooltipsPage.Many).TooltipManager;
        tooltips.HideCurrentTooltips(false);
        _world.Wait();
        var at = SceneObject.FindAll<TooltipSheet>()[0].GetInChildren<Explanation>()[0].RectTransform.OnScreen().Center;
        Devices.Simulate(new Finger(0, at, TouchPhase.Began));
        _world.Step();
        // One step after the touch is too early: a tooltip here would mean that touching alone
        // opens it, without holding.
        Assert.False(tooltips.IsAnyTooltipOpen());
        for (var i = 0; i < 30; i++)
        {
            Devices.Simulate(new Finger(0, at, TouchPhase.Stationary));
            _world.Step();
        }
        Assert.True(tooltips.IsAnyTooltipOpen());
        // Lifting after a hold must close the tooltip and must not count as a tap on the sign as
        // well, which could leave it open.
        Devices.Simulate(new Finger(0, at, TouchPhase.Ended));
        _world.Step();
        Assert.False(tooltips.IsAnyTooltipOpen());
    }

    /// <summary>Of a button that does something else when it is tapped, also while another sign is still explained.</summary>
    [Theory]
    [InlineData(3, true, 1), InlineData(30, true, 0), InlineData(30, false, 1)]
    public void WhoHoldsAButtonReadsAboutItAndDoesNotPressIt(int frames, bool hasWords, int expectedPresses)
    {
        var tooltips = (TooltipManager)new TooltipsPage().Begin(TooltipsPage.Many).TooltipManager;
        var presses = 0;
        var button = Pieces.At(Pieces.Act("", "button", SceneObject.FindAll<TooltipSheet>()[0], () => presses++), Align.UpperCenter, 0, 0, 200, 100);
        // Without words the callback shows nothing. That is the case in which a long hold still
        // has to count as a press, because there was nothing to read.
        button.TellAtRest(() =>
        {
            if (hasWords) tooltips.ShowTitle(button.SceneObject, ArrowPosition.Down, title => title.SetRawText("Held"), false);
        }, opensByHold: true);
        _world.Wait();
        // The tooltip of the page is still open here, so there is one to read, and it must not yet
        // be that of the button.
        Assert.DoesNotContain("Held", tooltips.GetCurrentTooltip()!.Lines);
        var at = button.RectTransform.OnScreen().Center;
        Devices.Simulate(new Finger(0, at, TouchPhase.Began));
        _world.Step();
        for (var i = 0; i < frames; i++)
        {
            Devices.Simulate(new Finger(0, at, TouchPhase.Stationary));
            _world.Step();
        }
        // Comparing with true also covers the case without any tooltip, where the left side is
        // null. The text is expected exactly when no press is: after 30 frames with words, but not
        // after 3 frames or without words.
        Assert.Equal(expectedPresses == 0, tooltips.GetCurrentTooltip()?.Lines.Contains("Held") == true);
        Devices.Simulate(new Finger(0, at, TouchPhase.Ended));
        _world.Step();
        // Pressed or not, nothing stays open after the finger is lifted, neither the held text nor
        // the tooltip the page began with.
        Assert.Equal((expectedPresses, false), (presses, tooltips.IsAnyTooltipOpen()));
    }

    [Fact]
    public void TheNextTapClosesAndDoesWhatItWouldDoAnyway()
    {
        var tooltips = new TooltipsPage().Begin(TooltipsPage.Many).TooltipManager;
        var page = SceneObject.FindAll<TooltipSheet>()[0];
        var taps = 0;
        var other = Pieces.At(Pieces.Act("", "button", page, () => taps++), Align.UpperCenter, 0, 0, 200, 100);
        var sign = page.GetInChildren<Explanation>()[0];
        _world.Wait();

        // Dragging its rows is no tap.
        var faces = SceneObject.FindAll<DynamicTooltipUnitGridWidget>().Last(it => it.ActiveAndEnabled);
        // The first child is what moves when the rows are dragged, so its position shows whether
        // they scrolled.
        var (from, grid) = (faces.RectTransform.OnScreen().Center, (RectTransform)faces.Transform.First());
        var before = grid.AnchoredPosition;
        // Moves by 60 units within one touch, far enough to be taken for scrolling and not for a
        // tap.
        Drag(from, from + new Vector2(0, 60));
        Assert.Equal((true, true), (tooltips.IsAnyTooltipOpen(), grid.AnchoredPosition != before));
        // Nor does the wheel close them there, but elsewhere it does: the page below moves on.
        foreach (var (at, isOpen) in ((Vector2, bool)[])[(from, true), (new(5, 5), false)])
        {
            // The pointer gets a step of its own before the wheel turns, so that the turn goes to
            // what lies under the new position. The place over the rows comes first, because the
            // turn elsewhere closes the tooltip.
            Devices.MovePointer(at);
            _world.Step();
            Devices.Turn(new(0, -1));
            _world.Step();
            Assert.Equal(isOpen, tooltips.IsAnyTooltipOpen());
        }
        // The wheel has just closed the tooltip, so this tap opens it again for the check that
        // follows.
        Click(sign.RectTransform.OnScreen().Center);

        // A single tap has to do both: close the tooltip and press the other button, so the count
        // goes from 0 to 1.
        Click(other.RectTransform.OnScreen().Center);
        Assert.Equal((1, false), (taps, tooltips.IsAnyTooltipOpen()));
        // Three taps on the same sign open, close and open. The last one leaves a tooltip for the
        // check after the loop, which needs one to lose.
        foreach (var isOpen in (bool[])[true, false, true])
        {
            Click(sign.RectTransform.OnScreen().Center);
            Assert.Equal(isOpen, tooltips.IsAnyTooltipOpen());
        }
        // It goes with what it explains.
        sign.SceneObject.SetActive(false);
        // Read without a step in between, so the tooltip has to count as closed as soon as its
        // source is inactive.
        Assert.False(tooltips.IsAnyTooltipOpen());
    }

    [Fact]
    public void ACampaignThatIsStillLockedNamesWhoMayFightThere()
    {
        var menus = new TooltipsPage().Begin(TooltipsPage.Texts);
        var units = menus.Player.UnitProgression;
        // The faction comes from a unit the player has, so it surely has at least one member in
        // the content.
        var people = units.GetUnlockedUnits()[0].GetProperties().FactionId!;
        // The fake answers by the name of the called method, and a property getter is named "get_"
        // and the property, hence the prefix.
        var campaign = Fake<ICampaignProgression>.New().On("get_" + nameof(ICampaignProgression.UnlockConditionsConfig), _ => new CampaignUnlockConditions { requiredUnits = new() { allowedFactions = [people] } });
        menus.TooltipManager.ShowCharacterRestrictionForCampaign(SceneObject.FindAll<TooltipSheet>()[0].SceneObject, campaign.Object, units, null, null);
        // Counts locked heroes as well, since the tooltip names everyone who may fight and not
        // only those the player owns. Machines of war and unreleased units are left out.
        var heroes = units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: true).Count(id => units.GetPropertiesForUnit(id)?.FactionId == people);
        Assert.Equal((heroes, 1), (SceneObject.FindAll<DynamicTooltipUnitGridUnitWidget>().Count(it => it.ActiveAndEnabled), SceneObject.FindAll<FactionWidget>().Count(it => it.ActiveAndEnabled)));
        // Keeps the comparison above from passing with zero heroes on both sides.
        Assert.True(heroes > 0);
    }

    /// <summary>Whoever lacks the hero of the road gets him for its battles.</summary>
    [Fact]
    public void AHeroWhomAnEventLendsIsNotGreyedOut()
    {
        var menus = new TooltipsPage().Begin(TooltipsPage.Texts);
        var units = menus.Player.UnitProgression;
        // The first released hero the player does not own. An owned one would prove nothing, as it
        // has no reason to be grey.
        var missing = units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: true).Find(id => !units.HasUnitUnlocked(id));
        menus.TooltipManager.ShowCharacterRestrictionLinearHeroEvent(SceneObject.FindAll<TooltipSheet>()[0].SceneObject, units, missing, []);
        // Full opacity is the sign that the face is not greyed out; a greyed one has an alpha of
        // 0.5. Assert.Single also demands that the lent hero is the only face.
        Assert.Equal(1, Assert.Single(SceneObject.FindAll<DynamicTooltipUnitGridUnitWidget>(), it => it.ActiveAndEnabled).GetInChildren<Image>()[0].Color.A);
    }

    [Theory]
    [InlineData(true, false, false, 1), InlineData(false, false, true, 1), InlineData(true, true, true, 0.5f)]
    public void WhoCannotFightHasNoColours(bool isAlive, bool isGreyedOut, bool isGrey, float alpha)
    {
        // The two flags show in different ways: a dead unit gets the grey material at full
        // opacity, and a greyed out one gets the grey material at half opacity. Only a living unit
        // that is not greyed out keeps its colours.
        var menus = new TooltipsPage().Begin(TooltipsPage.Texts);
        var hero = menus.Player.UnitProgression.GetUnlockedUnitIds()[0];
        menus.TooltipManager.HideCurrentTooltips(false);
        menus.TooltipManager.ShowDynamicTooltip(
            SceneObject.FindAll<TooltipSheet>()[0].SceneObject, ArrowPosition.Down, new(new DynamicTooltipUnitGrid((List<DynamicTooltipUnitGrid.UnitData>)[new(hero, isAlive, isGreyedOut)])), replaceExistingTooltip: true);
        var face = Assert.Single(SceneObject.FindAll<DynamicTooltipUnitGridUnitWidget>(), it => it.ActiveAndEnabled).GetInChildren<Image>()[0];
        Assert.Equal((isGrey, alpha), (face.Material == Art.Materials.Grey, face.Color.A));
    }

    [Fact]
    public void AnEnemyTellsWhomItHurtsMost()
    {
        // Loads the texts before the page begins, because the check below compares written
        // sentences.
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new TooltipsPage().Begin(TooltipsPage.Texts);
        // These values are the source of the percentages in the expected text: 20 for the class
        // and 30 for the affinity.
        new SceneObject("Globals").Add<Globals>().globalValues = new() { classBonus = 20, affinityBonus = 30 };
        var (source, units) = (SceneObject.FindAll<TooltipSheet>()[0].SceneObject, menus.Player.UnitProgression);
        var warrior = units.GetAllNpcsAtMaxLevel().First(it => it.GetProperties().Class == UnitClass.WAR).Id;
        // The same warrior is shown twice. Without an affinity the passage with the line for it
        // and the last sentence must be missing; with Green it must appear in exactly this order.
        foreach (var affinity in (UnitAffinity?[])[null, UnitAffinity.Green])
        {
            menus.TooltipManager.HideCurrentTooltips(false);
            menus.TooltipManager.ShowBattlePreviewPopup_EnemyInfo(source, units.GetNpcUnit(warrior, (UnitLevel)1, affinity), null);
            Assert.Equal(affinity != null, ((TooltipManager)menus.TooltipManager).GetCurrentTooltip()!.Lines.Contains("Warrior\nMoss\nAs a warrior: 20% more damage to rogues.\n30% if they are of Tide or Soot.", StringComparison.Ordinal));
        }
    }

    [Fact]
    public void AnEnemyTellsWhatItsTraitsMean()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new TooltipsPage().Begin(TooltipsPage.Texts);
        // Traits may be null, so the comparison with true skips units that have none.
        var machine = menus.Player.UnitProgression.GetAllNpcsAtMaxLevel().First(it => it.GetProperties().Traits?.Contains(UnitTrait.Mechanical) == true);
        menus.TooltipManager.ShowBattlePreviewPopup_EnemyInfo(SceneObject.FindAll<TooltipSheet>()[0].SceneObject, machine, null);
        Assert.Contains("Cannot be healed. A mechanic can repair it.", ((TooltipManager)menus.TooltipManager).GetCurrentTooltip()!.Lines);
    }

    /// <summary>Some have it of their people and by themselves.</summary>
    [Fact]
    public void ATraitIsNamedOnce() =>
        Assert.Single(new DynamicTooltipDefinition().AddUnit(null, [UnitTrait.Mechanical, UnitTrait.Mechanical], [], static _ => null).Components.OfType<DynamicTooltipTrait>());

    [Fact]
    public void AnObjectiveBringsItsPointsOnlyOnce()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var tooltips = (TooltipManager)new TooltipsPage().Begin(TooltipsPage.Texts).TooltipManager;
        var source = SceneObject.FindAll<TooltipSheet>()[0].SceneObject;
        // The objective was just completed both times, and only IsCompleted differs. Not won
        // before gives "+30" from the score of 30; won before must give no such text.
        foreach (var wasWonBefore in (bool[])[false, true])
        {
            List<LegendaryEventObjective> objectives = [new() { WasJustCompleted = true, IsCompleted = wasWonBefore, Objective = new() { ObjectiveType = BattleObjectiveType.UseNoSummons, Score = 30 } }];
            tooltips.HideCurrentTooltips(false);
            tooltips.ShowDynamicTooltip(source, ArrowPosition.Down, KalnLocalization.Tooltips.LegendaryEventObjectiveScorePoints(objectives, 0), replaceExistingTooltip: true);
            Assert.Equal(!wasWonBefore, tooltips.GetCurrentTooltip()!.Lines.Contains("+30", StringComparison.Ordinal));
        }
    }

    [Fact]
    public void EachShapeHasItsTextsInOrder()
    {
        var tooltips = (TooltipManager)new TooltipsPage().Begin(TooltipsPage.Texts).TooltipManager;
        var source = SceneObject.FindAll<TooltipSheet>()[0].GetInChildren<Explanation>()[0].SceneObject;
        List<string> shown = [];
        tooltips.HideCurrentTooltips(false);
        tooltips.ShowTitle_InfoInTop(source, ArrowPosition.Up, (title, info) => Write(title, info));
        Read();
        tooltips.ShowTitleDescriptionText_InfoInTop(source, ArrowPosition.Up, (title, description, text, info) => Write(title, description, text, info));
        Read();
        tooltips.ShowDoubleTitleDescription(source, ArrowPosition.Up, (title1, description1, title2, description2) => Write(title1, description1, title2, description2));
        Read();
        foreach (var second in (StatData?[])[null, new(UnitStats.CritChanceStat, 15)])
        {
            tooltips.ShowTitleDescriptionStatStat(source, ArrowPosition.Up, new(UnitStats.DamageStat, 24), second, (title, description) => Write(title, description));
            Read();
            tooltips.ShowTitleDescriptionInfoStatStat(source, ArrowPosition.Up, new(UnitStats.DamageStat, 24), second, (title, description, info) => Write(title, description, info));
            Read();
        }
        // Letters stand for the order of the callback's arguments, and their place in the string
        // for the order on the card. "βα" means that the info, the second argument, is shown above
        // the title. "γαβ2415" is info, title and description, then the stats 24 and 15; without a
        // second stat the 15 is missing.
        Assert.Equal(["βα", "δαβγ", "αβγδ", "αβ24", "γαβ24", "αβ2415", "γαβ2415"], shown);

        tooltips.ShowTitle(source, ArrowPosition.Up, title => Write(title), false);
        // Uses up one attempt to hide: the first press of the back button leaves the tooltip open
        // and the second closes it.
        tooltips.PreventHidingNextTooltip();
        tooltips.HandleOnBackButtonPressed();
        Assert.True(tooltips.IsAnyTooltipOpen());
        tooltips.HandleOnBackButtonPressed();
        Assert.False(tooltips.IsAnyTooltipOpen());

        void Read()
        {
            _world.Wait(0.1f);
            // Keeps only the four marker letters and digits, so names of stats and line breaks do
            // not disturb the comparison.
            shown.Add(string.Concat(tooltips.GetCurrentTooltip()!.Lines.Where(it => it is >= 'α' and <= 'δ' || char.IsDigit(it))));
            tooltips.HideCurrentTooltips(false);
        }

        static void Write(params Localize[] labels)
        {
            // Index 0 gives α and index 3 gives δ, which is the last letter Read lets through, so
            // a fifth label would be lost there.
            foreach (var (i, label) in labels.Index()) label.SetRawText($"{(char)('α' + i)}");
        }
    }

    /// <summary>
    /// The kind ends at the first colon, so a url keeps its later ones. Curly quotation marks
    /// around the argument are removed. The kind must match a whole name: "tooltips" is unknown
    /// although "tooltip" exists, and an unknown kind gives a null argument.
    /// </summary>
    [Theory]
    [InlineData("trait_tooltip:“Summon”", ClickableTextType.trait_tooltip, "Summon")]
    [InlineData("url:https://kaln.example/a:b", ClickableTextType.url, "https://kaln.example/a:b")]
    [InlineData("tooltips:X", ClickableTextType.unknown, null)]
    [InlineData("", ClickableTextType.unknown, null)]
    public void LinksNameTheirKind(string link, ClickableTextType type, string? argument) => Assert.Equal((type, argument), ClickableTextLinks.Read(link));

    /// <summary>
    /// Holds functions and not opened pages, because a page may only begin inside the test, once
    /// its world exists. The name beside each serves the failure message.
    /// </summary>
    public static TheoryData<string, Func<MenuSystems>> Screens => new()
    {
        { "home", () => new KalnHomePage().Begin("Rich") }, { "hero", () => new HeroDetailsPage().Begin("Grown") }, { "machine", () => new HeroDetailsPage().Begin("Machine") },
        { "upgrade", () => new UpgradesPage().Begin("Ready") }, { "victory", () => new BattleStartPage().Begin("Victory") }, { "portal", () => new PortalPage().Begin("Gate") },
    };

    /// <summary>
    /// A function cannot be serialised as test data, so the cases are only enumerated when the test
    /// runs.
    /// </summary>
    [Theory, MemberData(nameof(Screens), DisableDiscoveryEnumeration = true)]
    public void EveryNumberAnswersATap(string screen, Func<MenuSystems> open)
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        open();
        _world.Wait(3);
        foreach (var label in SceneObject.FindAll<TextLabel>())
        {
            // Takes the topmost thing under the centre of the label. Labels that are inactive,
            // have no digit or have nothing to hit at their centre are passed over.
            if (!label.ActiveAndEnabled || !label.Text.Any(char.IsDigit) || EventRouter.RaycastAll(label.RectTransform.OnScreen().Center).FirstOrDefault() is not { } hit) continue;
            // What lies below a popup is nobody's concern now.
            if (Root(hit) != Root(label)) continue;
            // The click may be handled by the thing hit or by anything above it in the tree. The
            // scrim is ruled out by name, since it takes clicks without saying anything about the
            // number.
            Assert.True(hit.GetInParents<IPointerClick>() is Component { SceneObject.Name: not "Scrim" }, $"{screen}: {label.Text}");
        }

        // Climbs to the topmost parent, so two components with the same result belong to the same
        // tree.
        static Transform Root(Component it) => it.Transform.Parent is { } parent ? Root(parent) : it.Transform;
    }

    /// <summary>Nobody took it from a pool, which would have given it the tooltips.</summary>
    [Fact]
    public void ATapOnAWeaponTellsWhatItsNumbersMean()
    {
        ContentTexts.Start(Path.GetDirectoryName(ContentFolder.Of("game"))!);
        var menus = new HeroDetailsPage().Begin("Grown");
        _world.Wait(3);
        // Taps the widget on screen instead of calling it, so the check also covers that it
        // receives clicks.
        Click(SceneObject.FindAll<UnitWeaponStatWidget>().First(it => it.ActiveAndEnabled).RectTransform.OnScreen().Center);
        Assert.True(menus.TooltipManager!.IsAnyTooltipOpen());
    }

    /// <summary>With a finger, so that closing by it is seen as well.</summary>
    private void Click(Vector2 at) => Drag(at, at);

    /// <summary>
    /// Sends a touch in four steps of a thirtieth of a second, about 0.13 seconds in all, short
    /// enough not to count as a hold. With equal ends it never leaves its place and is a tap;
    /// otherwise it passes the midpoint first.
    /// </summary>
    private void Drag(Vector2 from, Vector2 to)
    {
        foreach (var (at, phase) in ((Vector2, TouchPhase)[])[(from, TouchPhase.Began), ((from + to) / 2, TouchPhase.Moved), (to, TouchPhase.Moved), (to, TouchPhase.Ended)])
        {
            Devices.Simulate(new Finger(0, at, phase));
            _world.Step(1 / 30f);
        }
        // Gives tooltips time to open or close before the caller looks at them.
        _world.Wait(0.2f);
    }

    private void TapWord(DynamicTooltip tooltip, string word)
    {
        // First throws when no label of the tooltip holds the word, so a missing link fails the
        // test here.
        var label = tooltip.GetInChildren<TextLabel>().First(it => it.Links.Any(link => link.Id == word));
        var link = label.Links.First(it => it.Id == word);
        var (all, seen) = (label.RectTransform.Rect, label.RectTransform.OnScreen());
        // Turns the middle of the link from the label's own units into screen units. With a label
        // from -100 to 100 drawn 400 wide from x 50, a link from 0 to 20 has its middle at 10,
        // which is 110 from the left edge, doubled 220, and so 270 on screen.
        Click(seen.Min + ((link.Min + link.Max) / 2 - all.Min) * (seen.Size / all.Size));
    }
}
