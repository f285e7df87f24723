/*
 * Tests the battle HUD as a player meets it: turn banners, the end turn button, the pause menu,
 * the ring of abilities, the info bar and its tooltips. A real KalnGameHud runs in a small
 * simulated world, while the battle around it is made of fakes that return canned answers and
 * record the calls they get. A test sets those answers, acts through a tap, a key or a direct
 * call, and then lets time pass with Step, because much of what the HUD is asked for takes effect
 * in a later frame. It ends by comparing texts, states or recorded calls. The word table filled in
 * the constructor supplies many of the expected texts, so the two must change together.
 */
#nullable disable
using Engine;
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>
/// xUnit creates a new instance for every fact and every row of a theory. The constructor and
/// Dispose therefore enclose a single case, and no HUD, fake or counter held in a field is carried
/// over to the next.
/// </summary>
public sealed class HudTests : IDisposable
{
    /// <summary>
    /// The screen is taller than wide. The test that turns the window to 1280 by 720 depends on
    /// starting from this shape.
    /// </summary>
    private readonly World _world = new(new(540, 960));
    /// <summary>
    /// Both lists are answered with empty arrays, so the HUD starts a battle that has no units and
    /// no machines on the board.
    /// </summary>
    private readonly Fake<IKalnGameViews> _views = Fake<IKalnGameViews>.New().On("GetAllUnitViews", _ => Array.Empty<UnitView>()).On("GetAllMachineViews", _ => Array.Empty<MachineView>());
    private readonly Fake<IVisualBattleQuery> _query = Fake<IVisualBattleQuery>.New();
    private readonly Fake<IFlyoutManager> _flyouts = Fake<IFlyoutManager>.New();
    private readonly Fake<IMatchView> _match = Fake<IMatchView>.New();
    private readonly KalnGameHud _hud;
    private readonly TooltipManager _tooltips;
    /// <summary>
    /// Shared with the ability ring: the HUD writes the selected ability into it, and tests set the
    /// selected unit on it.
    /// </summary>
    private readonly BoardSelection _selection = new();

    /// <summary>
    /// The order matters. The words and the tooltips are in place before anything is shown, and the
    /// battle is set up, given its query and made visible before the level starts. The test for the
    /// menu's button builds a second HUD and needs only the first of these battle steps.
    /// </summary>
    public HudTests()
    {
        // The marks between {[ and ]} are filled in when a text is shown, so tests can expect
        // finished sentences such as "20 to 40" or "Level 7, power 640". Changing a text here
        // changes what several tests must expect.
        TermTable words = new() { Language = "en" };
        (words.Texts[HudTexts.PlayerTurn], words.Texts[HudTexts.EnemyTurn], words.Texts[HudTexts.OpponentTurn]) = ("Your turn", "Enemy turn", "{[NAME]} moves");
        words.Texts["UI/LootTooltip_ProbabilityReward"] = "{[PROBABILITY]}%";
        words.Texts["UI/PossibleRewardAmount"] = "{[REWARD_MIN_AMOUNT]} to {[REWARD_MAX_AMOUNT]}";
        words.Texts["UI/BattlePreviewPopup_EnemyTooltip_Power"] = "Level {[LEVEL]}, power {[POWER]}";
        words.Texts["UI/BattleHUD_Members"] = "A group of {[COUNT]}";
        words.Texts["Units/giant_Description"] = "Lives on the hill";
        words.Texts["UnitEffects/TurnsLeft"] = "{[TURNS]} turns";
        words.Texts["UnitEffects/Duel_Taunt_State_Description"] = "Provoked";
        words.Texts["UnitEffects/GenericBuff_Entry_Description_Pct"] = "+{[Amount]}%";
        words.Texts["UnitEffects/GenericBuff_Entry_Description_Block"] = "{[BLOCK_CHANCE]}% to block {[BLOCK_DAMAGE]}";
        Terms.Start(words);
        _hud = new Menu<KalnGameHud>(hud => hud.Init(null, _flyouts.Object, new(), Fake<IFeatureUnlocker>.New().Object)).Get();
        // The info bar and the tests hold the same manager. That is how a test can tap a sign in
        // the bar and then read the tooltip it opened.
        _hud._infoBar.Tooltips = _tooltips = TooltipManager.Create(null);
        _hud.InitAbilitySelectionHud(_selection);
        _hud.SetupBattle(Fake<IGameModeSource>.New().On("get_Options", _ => new GameModeOptions()).Object, new(), new(), new());
        _hud.SetVisualBattleQuery(_query.Object);
        _hud.Show();
        // Nobody on this device plays unless a test says so. A later On for the same member
        // replaces the earlier answer, which is how the test of the turn texts makes player 3 the
        // local one.
        _views.On("get_PlayerEntityIdsOfHumansOnThisDevice", _ => Array.Empty<EntityId>());
        _hud.StartLevel(_views.Object, null);
    }

    public void Dispose() => _world.Dispose();

    [Fact]
    public void NothingCanBePressedWhileTheDisplayIsNotInteractable()
    {
        var presses = 0;
        var button = Pieces.Act("Any", "button", _hud, () => presses++);
        // The button needs an area of its own, since the tap below goes to a place on the screen
        // and not to the button directly.
        button.RectTransform.SizeDelta = new(200, 80);
        // On, off and on again gives two presses out of three taps. The last round shows that
        // switching the HUD off is not final.
        foreach (var isInteractable in (bool[])[true, false, true])
        {
            _hud.SetInteractable(isInteractable);
            Step(0.5f);
            EventRouter.TapAt(button.RectTransform.OnScreen().Center);
            Step(0.5f);
        }
        Assert.Equal(2, presses);
    }

    /// <summary>The battle waits for each of these: it must go on once, whatever happens to the HUD.</summary>
    [Theory]
    [InlineData("turn", 0.5f), InlineData("popup", 2f), InlineData("callback", 0.5f)]
    public void WhoWaitsForTheHudIsCalledBackOnce(string what, float seconds)
    {
        // False lets the time run out, true hides the HUD halfway, and null starts the wait on a
        // HUD whose object is inactive. One HUD goes through all three, so nothing left over from
        // one round may call back in the next.
        foreach (var isSwitchedOff in (bool?[])[false, true, null])
        {
            var calls = 0;
            _hud.SceneObject.SetActive(isSwitchedOff != null);
            if (what == "turn") _hud.StartTurn(_match.Object, () => calls++, 0.4f);
            else if (what == "popup") _hud.PrepareTurn(_match.Object, false, () => calls++);
            else _hud.CallCallbackInSeconds(() => calls++, 0.4f);
            // An inactive HUD has no frames in which to count the time, so the callback must have
            // run before the call returned. In the other two rounds it is still owed.
            Assert.Equal(isSwitchedOff == null ? 1 : 0, calls);
            Step(0.1f);
            // No frame passes between Hide and the check below it, so Hide itself has to make the
            // outstanding call. The further Step then shows that the timer does not make it a
            // second time.
            if (isSwitchedOff == true) _hud.Hide();
            else Step(seconds);
            Assert.Equal(1, calls);
            Step(seconds);
            Assert.Equal(1, calls);
        }
        // Whatever the HUD obscured or paused on its way must be undone equally often, also in the
        // rounds that were cut short. An unequal count would leave the battle dimmed or standing
        // still.
        Assert.Equal(Count("SetBattleObscured"), Count("ResetBattleObscured"));
        Assert.Equal(_views.Calls.Count(call => call.Operation == "PauseLogic"), _views.Calls.Count(call => call.Operation == "ContinueLogic"));
    }

    [Fact]
    public void ACancelledWaitOnlyTellsThatItWasCancelled()
    {
        List<string> calls = [];
        // The returned action cancels the wait. Its second call does nothing, and the end callback
        // stays silent although the full second goes well beyond the 0.4 it was waiting for.
        var cancel = _hud.CallCallbackInSeconds(() => calls.Add("end"), 0.4f, () => calls.Add("cancelled"));
        cancel();
        cancel();
        Step(1);
        Assert.Equal(["cancelled"], calls);
    }

    [Theory]
    [InlineData(3, "Your turn"), InlineData(4, "Enemy turn"), InlineData(5, "Bert moves")]
    public void ATurnIsThePlayersOwnAlsoWhileTheComputerLeads(int player, string text)
    {
        // Only player 5 has a name. Player 4 gets null and therefore the general "Enemy turn",
        // while 5 fills the mark in the opponent's text and gives "Bert moves".
        _hud.SetupGameModeHud(Fake<IGameModeHud>.New().On(nameof(IGameModeHud.GetOpponentName), arguments => arguments[0] is (EntityId)5 ? "Bert" : null).Object);
        _views.On("get_PlayerEntityIdsOfHumansOnThisDevice", _ => new[] { (EntityId)3 });
        // The current player is reported as not controlled by a human in all three rows. "Your
        // turn" for player 3 must therefore come from the list of humans on this device.
        _match.On("get_CurrentPlayerId", _ => (EntityId)player).On("get_IsCurrentPlayerHumanControlled", _ => false);
        _hud.PrepareTurn(_match.Object, false, null);
        Step(0.2f);
        // The banner is recognised by an ancestor with a ClipPlayer on an object called
        // "TurnChanged". Single makes the test fail if there is no such label or more than one.
        Assert.Equal(text, _hud.GetInChildren<Localize>().Single(label => label.GetInParents<ClipPlayer>()?.SceneObject.Name == "TurnChanged").Label.Text);
    }

    [Fact]
    public void AForgottenBattleIsNotCalledBack()
    {
        var calls = 0;
        _hud.StartTurn(_match.Object, () => calls++, 0.4f);
        _hud.PrepareTurn(_match.Object, false, () => calls++);
        Step(0.1f);
        // Clear drops the callbacks that are still owed. Hide would otherwise make them at once,
        // as the test of the waiting callers shows, so it is called at the end to prove that
        // nothing is left.
        _hud.Clear();
        Step(2);
        _hud.Hide();
        Assert.Equal(0, calls);
    }

    [Fact]
    public void TheTurnEndsWithTheSecondTapUnlessTheFingerWentElsewhere()
    {
        var ended = 0;
        var button = _hud.EndTurnButton;
        button.Show(() => ended++);
        button.SetVisible(true);
        // The first tap only opens the question. Release then taps in a corner, which counts as
        // doing something else and closes it without ending the turn.
        button.OnTap();
        Step(0.1f);
        Release();
        Assert.False(button.IsInConfirmationMode);
        // A tutorial may keep the question open, in this battle only.
        _hud.SetRunner(null);
        // While this action is in force, the same tap in the corner leaves the question open.
        // After the reset the next one closes it again.
        GlobalEvents.onTutorialAction(TutorialAction.ForceButtonConfirmation);
        button.OnTap();
        Step(0.1f);
        Release();
        Assert.True(button.IsInConfirmationMode);
        GlobalEvents.onTutorialAction(TutorialAction.ResetForceButtonConfirmation);
        Release();
        Assert.False(button.IsInConfirmationMode);
        button.OnTap();
        // The pause is needed, because a second tap that follows too soon is not taken as an
        // answer.
        Step(2);
        button.OnTap();
        Assert.Equal(1, ended);

        // Being forced hidden wins over being visible, but the wish is remembered. Once the force
        // is lifted the button appears without another call to SetVisible.
        button.SetForcedHidden(true);
        button.SetVisible(true);
        Assert.False(button.Button.ActiveSelf);
        button.SetForcedHidden(false);
        Assert.True(button.Button.ActiveSelf);
    }

    /// <summary>However long that takes. Whoever does something else has answered.</summary>
    [Theory, InlineData(Key.None, 20, true), InlineData(Key.Space, 1, true), InlineData(Key.Tab, 1, false)]
    public void TheQuestionWaitsForItsAnswerOnly(Key key, float seconds, bool isOpen)
    {
        var button = _hud.EndTurnButton;
        button.Show(() => { }, () => true);
        button.SetVisible(true);
        button.OnTap();
        Step(0.1f);
        // Only the pressing of the key is simulated, not its release. Space leaves the question
        // open and Tab closes it, so not every key counts as doing something else. With no key it
        // outlasts 20 seconds.
        if (key != Key.None) Devices.Simulate(key, true);
        Step(seconds);
        Assert.Equal(isOpen, button.IsInConfirmationMode);
    }

    [Fact]
    public void WhoeverKeepsATurnOpenKeepsNoLaterOne()
    {
        var ended = 0;
        var button = _hud.EndTurnButton;
        // When the second callback answers false, the button ends the turn by itself after a short
        // wait. The tests that want the question pass one that answers true.
        button.Show(() => ended++, () => false);
        // IsOver reads the same counter: it is true until the turn has ended once and false from
        // then on.
        button.IsOver = () => ended == 0;
        button.SetVisible(true);
        Step(1);
        Assert.True(button.IsEndingByItself);
        // A tap anywhere stops the turn from ending by itself, and three more seconds change
        // nothing. The stop belongs to this turn: after HandleStartTurn the wait begins afresh and
        // ends the turn within three seconds.
        Release();
        Step(3);
        Assert.Equal(0, ended);
        button.HandleStartTurn();
        Step(3);
        Assert.Equal(1, ended);
    }

    /// <summary>Taps that were meant for the turn before, or come too fast for the question, cost nobody a turn. The question stays, so that the next one answers it.</summary>
    [Theory, InlineData(0.1f, 0.8f, 0), InlineData(3, 0.3f, 0), InlineData(3, 0.8f, 1), InlineData(0.1f, 2, 1), InlineData(3, 0.8f, 1, 0.2f), InlineData(3, 0.6f, 0, 0.6f)]
    [InlineData(3, 0.8f, 0, 0.05f, true), InlineData(3, 1.2f, 1, 0.05f, true)]
    public void AQuestionThatNobodyHasReadIsNotAnswered(float afterBegin, float between, int expected, float frame = 0.05f, bool isKey = false)
    {
        // With keys the question has to stand longer before it can be answered. A second press
        // after 0.8 seconds ends the turn in the rows for taps, but not in the row for keys, where
        // 1.2 is enough.
        Terms.ForKeys = isKey;
        var ended = 0;
        var button = _hud.EndTurnButton;
        button.Show(() => ended++, () => true);
        button.SetVisible(true);
        // The button has been on show for five seconds when the new turn begins. If the time were
        // counted from there, a tap 0.1 seconds into the new turn would pass as deliberate.
        Step(5);
        button.SetVisible(false);
        button.HandleStartTurn();
        button.SetVisible(true);
        Step(afterBegin);
        button.OnTap();
        // The frame length is varied because time alone does not decide. One frame of 0.6 seconds
        // is not enough for the question to have been seen, while 0.8 seconds in frames of 0.2
        // are.
        Step(between, frame);
        button.OnTap();
        // The question is open in either case, even when the second tap has ended the turn. That
        // is why one more tap after two seconds adds exactly one to the count.
        Assert.Equal((expected, true), (ended, button.IsInConfirmationMode));
        Step(2);
        button.OnTap();
        Assert.Equal(expected + 1, ended);
    }

    /// <summary>Who has nothing to lose, or wins something by it, is not asked.</summary>
    [Theory, InlineData(true, false, 1, 2), InlineData(true, false, 0.2f, 4), InlineData(false, false, 1, 1), InlineData(true, true, 1, 1)]
    public void NoBattleIsGivenUpByOneWrongTap(bool losesBattle, bool hasPrize, float between, int expected)
    {
        foreach (var name in (string[])["UI/PauseMenu_Surrender", "UI/PauseMenu_Retry"])
        {
            var (menu, taps, isOver) = (_hud._pauseMenu, 0, false);
            // The third argument is what Retry does and the fifth what Surrender does. Both set
            // the same flag, so one loop can count the taps for either button.
            menu.Show(false, () => { }, () => isOver = true, null, () => isOver = true, null, losesBattle: losesBattle, hasPrize: hasPrize);
            // The limit of nine keeps a button that never leads anywhere from looping forever. The
            // test then fails on the count.
            for (; !isOver && taps < 9; taps++)
            {
                menu.GetInChildren<Button>().Single(it => it.SceneObject.Name == name).Clicked.Send();
                // With a second in between, the second tap answers the question. With 0.2 seconds
                // the second and third come too early, and only the fourth, about 0.6 seconds
                // after the first, is accepted.
                Step(between);
            }
            // A prize is there for whoever ends the battle, not for who begins it anew.
            Assert.Equal((name, hasPrize && name == "UI/PauseMenu_Retry" ? 2 : expected), (name, taps));
        }
    }

    /// <summary>After the question enter goes on with the battle, and only an arrow leads back to the button.</summary>
    [Theory, InlineData("Tab,Down,Enter,Enter", false), InlineData("Tab,Down,Enter,Down,Enter", true)]
    public void EnterAloneGivesNoBattleUp(string keys, bool expected)
    {
        // Runs after every frame of Step. No other test here hooks it up, and no other one walks
        // through a menu by keys.
        _world.FrameEnded += new GoldButton().Update;
        foreach (var isRetry in (bool[])[false, true])
        {
            var (isClosed, isOver) = (false, false);
            Action leave = () => isOver = true;
            // Only one of the two ways out has an action, so the same single Down leads to Retry
            // in the first case and to Surrender in the second, whichever the round provides.
            _hud._pauseMenu.Show(false, () => isClosed = true, isRetry ? leave : null, null, isRetry ? null : leave, null);
            Step(1);
            foreach (var key in keys.Split(','))
                foreach (var isDown in (bool[])[true, false])
                {
                    Devices.Simulate(Enum.Parse<Key>(key), isDown);
                    // A whole second passes after each release. So the second Enter does not fail
                    // for being too quick; it goes to the button that continues the battle.
                    Step(isDown ? 0.1f : 1);
                }
            // The menu is closed in both rows, since leaving closes it just as continuing does.
            // Only isOver tells them apart. isRetry stands on both sides so that a failure names
            // its round.
            Assert.Equal((isRetry, true, expected), (isRetry, isClosed, isOver));
        }
    }

    /// <summary>Whoever lacks energy only reads so, but it may come back while the menu is open.</summary>
    [Theory, InlineData(false, 1), InlineData(true, 2)]
    public void ABattleThatCanBePaidByNowBeginsAnewWithTheSecondTap(bool comesBack, int expected)
    {
        var (menu, canPay, taps, isOver) = (_hud._pauseMenu, false, 0, false);
        // The cost gets a function and not a value, so it can be asked again at the moment of the
        // tap. The variable is changed only after Show; a menu that kept the first answer would
        // still let one tap through.
        menu.Show(false, () => { }, () => isOver = true, Cost.Energy(5, () => canPay), null, null);
        canPay = comesBack;
        for (; !isOver && taps < 9; taps++)
        {
            menu.GetInChildren<Button>().Single(it => it.SceneObject.Name == "UI/PauseMenu_Retry").Clicked.Send();
            Step(1);
        }
        Assert.Equal(expected, taps);
    }

    /// <summary>The battle goes on at once, and whoever pauses it again need not wait until the menu is gone.</summary>
    [Fact]
    public void APauseThatIsAskedForWhileItsMenuStillGoesIsWhole()
    {
        var (menu, ended) = (_hud._pauseMenu, 0);
        // The second Show comes 0.1 seconds after OnContinue, while the first closing is still
        // under way. That closing must not finish on the reopened menu, so after a second it has
        // to be open, tappable and fully opaque.
        for (var i = 1; i <= 2; i++)
        {
            menu.Show(false, () => ended++, null, null, null, null, losesBattle: false);
            Step(1);
            Assert.Equal((true, true, 1f), (menu.IsOpen, menu.Get<Raycaster>().ActiveAndEnabled, menu.Get<CanvasGroup>().Alpha));
            menu.OnContinue();
            Step(0.1f);
            // The callback has run and IsOpen is false, yet the object is still active because it
            // is fading. Code that needs to know whether the battle is paused must ask IsOpen and
            // not the object.
            Assert.Equal((i, false, true), (ended, menu.IsOpen, menu.SceneObject.ActiveSelf));
        }
        Step(1);
        Assert.False(menu.SceneObject.ActiveSelf);
    }

    [Fact]
    public void AbilitiesStandInOrderAndStayWhileTheirUnitDoes()
    {
        var (a, heal, attack, unit) = (Ability(ActiveAbilityType.HolyBolt), Ability(ActiveAbilityType.Heal), Ability(ActiveAbilityType.Brem_NormalAttack), new Entity((EntityId)7));
        var ring = _hud._abilitySelectionHud;
        _hud.ShowAbilitySelectionHudAndSelect(unit, null, [a, heal, attack]);
        // The normal attack comes first although it was given last, and being first it is also the
        // one selected.
        Assert.Equal([attack, a, heal], ring.Buttons.Select(button => button.Ability));
        Assert.Same(attack, _selection.SelectedAbility);

        _hud.SelectAbilityInHud(a);
        _hud.HideAbilitySelectionHud();
        // Hide and Show fall into the same frame, so the ring never goes away and the choice of
        // the second button survives. Without a Show the hiding takes effect with the next Step,
        // as the end of the test checks.
        _hud.ShowAbilitySelectionHudAndSelect(unit, null, [a, heal, attack]);
        Step(0.1f);
        Assert.True(ring.SceneObject.ActiveSelf);
        Assert.True(ring.Buttons[1].IsSelected);

        _hud.HideAbilitySelectionHud();
        Step(0.1f);
        Assert.False(ring.SceneObject.ActiveSelf);
    }

    [Fact]
    public void AbilitiesStandInThePlaceOfTheWindowsShapeWhenItChangesMeanwhile()
    {
        List<IUnitAbility> abilities = [Ability(ActiveAbilityType.HolyBolt), Ability(ActiveAbilityType.Brem_NormalAttack)];
        Entity unit = new((EntityId)7);
        _hud.ShowAbilitySelectionHudAndSelect(unit, null, abilities);
        // The window turns from upright to wide while the ring is on show. The places it moves to
        // are kept and compared with those of a ring shown anew in the wide window, so both ways
        // of laying it out must agree.
        Display.Size = new(1280, 720);
        Step(0.1f);
        var turned = Places();
        _hud.HideAbilitySelectionHud();
        Step(0.1f);
        _hud.ShowAbilitySelectionHudAndSelect(unit, null, abilities);
        Assert.Equal(Places(), turned);

        List<float> Places() => [.. _hud._abilitySelectionHud.Buttons.Select(button => button.RectTransform.AnchoredPosition.X)];
    }

    [Fact]
    public void ATapChoosesAnAbilityOrTellsWhyNot()
    {
        var (free, blocked, caged) = (Ability(ActiveAbilityType.HolyBolt), Ability(ActiveAbilityType.Brem_NormalAttack), Ability(ActiveAbilityType.Repair));
        var (cooling, unit) = (Ability(ActiveAbilityType.Heal), new Entity((EntityId)7));
        // Two of the abilities are held back by effects and one by a cooldown of two turns. Each
        // of the three answers its tap with a message in place of the event.
        blocked.Block(EffectType.Stunned_CantUseAbility);
        caged.Block(EffectType.Incapacitated_BlockAbility);
        cooling.ActiveAbility.UpdateCooldown(2);
        List<IUnitAbility> chosen = [];
        _hud.AbilityTapped += chosen.Add;
        _hud.ShowAbilitySelectionHud(unit, null, [free, blocked, caged, cooling]);
        foreach (var button in _hud._abilitySelectionHud.Buttons) button.OnTap();
        Assert.Equal([free], chosen);
        Assert.Equal(3, _flyouts.Calls.Count(call => call.Operation == "ShowGenericMessage"));
    }

    [Fact]
    public void AnAbilityThatCannotBePaidOrHitsNobodyIsNotChosen()
    {
        var (poor, useless, unit, chosen) = (Ability(ActiveAbilityType.HolyBolt), Ability(ActiveAbilityType.Heal), new Entity((EntityId)7), 0);
        poor.ActiveAbility.UpdateHasEnoughAmmo(false);
        // The fake decides by the ability type in its second argument, so only Heal is without
        // targets.
        _query.On("IsGuaranteedToHaveNoValidTargetsOnBoard", arguments => arguments[1] is ActiveAbilityType.Heal);
        _hud.AbilityTapped += _ => chosen++;
        _hud.ShowAbilitySelectionHud(unit, null, [poor, useless]);
        _selection.SelectedUnit = unit;
        foreach (var button in _hud._abilitySelectionHud.Buttons) button.OnTap();
        Assert.Equal(0, chosen);
        // The whole list of calls is compared, in order. Lacking ammunition gives the general
        // message and lacking targets a special one, and nothing else may have been shown.
        Assert.Equal(["ShowGenericMessage", "ShowNoTargetsOnBoard"], _flyouts.Calls.Select(call => call.Operation));
    }

    [Fact]
    public void WhatCannotBeUsedNowLooksSo()
    {
        var (free, spent, off, cooling, blocked, unit) =
            (Ability(ActiveAbilityType.HolyBolt), Ability(ActiveAbilityType.Heal), Ability(ActiveAbilityType.HolyBolt), Ability(ActiveAbilityType.Heal), Ability(ActiveAbilityType.HolyBolt), new Entity((EntityId)7));
        spent.ActiveAbility.UpdateUsage(canStillBeUsed: false);
        off.ActiveAbility.UpdateDisabled(isDisabled: true);
        cooling.ActiveAbility.UpdateCooldown(2);
        blocked.Block(EffectType.Stunned_CantUseAbility);
        foreach (var (ability, state) in ((UnitAbility, KalnAbilitySelectionHud.AbilityState)[])
            [(free, KalnAbilitySelectionHud.AbilityState.Normal), (spent, KalnAbilitySelectionHud.AbilityState.Disabled), (off, KalnAbilitySelectionHud.AbilityState.Disabled), (cooling, KalnAbilitySelectionHud.AbilityState.Disabled), (blocked, KalnAbilitySelectionHud.AbilityState.Blocked)])
        {
            // Each ability is shown alone, so its button is the first. The hiding and the Step
            // after the check make the next round start with a ring that has really gone.
            _hud.ShowAbilitySelectionHud(unit, null, [ability]);
            Assert.Equal(state, _hud._abilitySelectionHud.Buttons[0].State);
            _hud.HideAbilitySelectionHud();
            Step(0.1f);
        }
    }

    [Fact]
    public void TheLastRequestOfAFrameDecidesWhatIsExplained()
    {
        var (bar, unit) = (_hud._infoBar, Fake<IVisualUnitData>.New().On("get_InitialHealth", _ => 50).On("get_MaximumHealth", _ => 50).On("get_Health", _ => 31));
        _hud.ShowKalnUnitInfoBarHud(unit.Object);
        _hud.HideKalnInfoBarHud();
        Step(0.05f);
        Assert.True(bar.IsHidden);

        _hud.HideKalnInfoBarHud();
        _hud.ShowKalnUnitInfoBarHud(unit.Object);
        // Showing is put off to the next frame just as hiding is. Until then the bar only
        // remembers the latest request, so code that reads it right after the call still sees the
        // old state.
        Assert.True(bar.IsHidden);
        Step(0.05f);
        Assert.Contains("31", bar.UnitInfoBar.Stats);

        // It follows the unit until another thing is shown.
        unit.On("get_Health", _ => 12);
        // The bar takes the new number at once, without a Step. Only the choice of what to show
        // waits for a frame.
        bar.UnitInfoBar.OnStatsChanged();
        Assert.Contains("12", bar.UnitInfoBar.Stats);
        _hud.ShowKalnAbilityInfoBarHud(Ability(ActiveAbilityType.HolyBolt), unit.Object);
        Step(0.05f);
        Assert.True(bar.AbilityInfoBar.SceneObject.ActiveSelf);
        Assert.False(bar.UnitInfoBar.SceneObject.ActiveSelf);
        // The bar lets go of the unit when it turns to the ability, and does so once. The count
        // covers the whole test, including the first request that was withdrawn within its frame.
        Assert.Equal(1, unit.Calls.Count(call => call.Operation == "UnregisterStatChangeListener"));
    }

    /// <summary>What abilities give comes on top: armour that wears off beside that which takes from every hit, and blocks beside the unit's own.</summary>
    [Theory]
    [InlineData(40, 0, 0, "40"), InlineData(40, 0, 10, "40+10"), InlineData(40, -15, 10, "25+10"), InlineData(0, 0, 10, "10")]
    [InlineData(0, 0, 0, "20%", 20, 0), InlineData(0, 0, 0, "60%", 20, 50), InlineData(0, 0, 0, "50%", 0, 50)]
    public void GiftsNeverHideWhatTheUnitHas(int armor, int change, int wearing, string told, int block = 0, int extraBlock = 0)
    {
        // The same id stands in the list of effects and in the extra block values. This is how the
        // tooltip finds the name of the effect that gave the block.
        var effect = (EntityId)31;
        var unit = Fake<IVisualUnitData>.New().On("get_InitialHealth", _ => 500).On("get_MaximumHealth", _ => 500).On("get_Health", _ => 500)
            .On("get_HasFixedArmor", _ => armor > 0).On("get_FixedArmor", _ => armor).On("get_FixedArmorModification", _ => change)
            .On("get_HasArmor", _ => wearing > 0).On("get_Armor", _ => wearing).On("get_MaxArmorModification", _ => wearing)
            .On("get_CanBlock", _ => block + extraBlock > 0).On("get_BlockChance", _ => block).On("get_BlockDamage", _ => 60)
            .On("get_Effects", _ => new OrderedDictionary<EntityId, UnitEffectState> { [effect] = new() { Type = EffectType.Daemon_ExtraBlock } })
            .On("get_BlockChanceAdditionalValues", _ => new OrderedDictionary<EntityId, int> { [effect] = extraBlock });
        _hud.ShowKalnUnitInfoBarHud(unit.Object);
        Step(0.05f);
        // The armour's own change is added first: 40 with -15 and 10 on top is told as "25+10".
        // Block chances do not simply add up: of the 80% that the unit's own 20% lets through, the
        // extra 50% stops half, which makes 60%.
        Assert.Equal(["500", told], _hud._infoBar.UnitInfoBar.Stats);
        if (extraBlock > 0) Assert.EndsWith(HudTexts.EffectName(EffectType.Daemon_ExtraBlock), Lines(UnitTooltips.Block(unit.Object))[^1]);
    }

    /// <summary>Green has grown, red has shrunk.</summary>
    [Theory]
    [InlineData("get_Health", 49, "49", "enemy+35"), InlineData("get_Health", 50, "50", "text"), InlineData("get_MaximumHealth", 60, "50", "enemy+35"), InlineData("get_InitialHealth", 40, "50", "green")]
    [InlineData("get_Armor", 30, "30", "enemy+35"), InlineData("get_Armor", 40, "40", "text")]
    [InlineData("get_RangeModification", 1, "5", "green"), InlineData("get_ExtraRange", 2, "6", "green"), InlineData("get_RangeModification", 0, "4", "text"), InlineData("get_Range", 1, "1", "text")]
    [InlineData("get_MovementModification", 1, "8", "green"), InlineData("get_MovementModification", -1, "6", "enemy+35"), InlineData("get_CriticalChanceModification", -5, "15%", "enemy+35")]
    public void NumbersThatHaveChangedStandOut(string changed, int to, string told, string color)
    {
        // The row's own answer comes last and replaces the default above it. A unit at 50 of 60
        // health counts as shrunk, one with 50 where it began with 40 as grown. A changed base
        // range alone is plain, since only modifications are coloured.
        var unit = Fake<IVisualUnitData>.New().On("get_InitialHealth", _ => 50).On("get_MaximumHealth", _ => 50).On("get_Health", _ => 50).On("get_Range", _ => 4).On("get_Movement", _ => 7)
            .On("get_HasArmor", _ => true).On("get_Armor", _ => 40).On("get_MaxArmor", _ => 40).On("get_CanDealCriticalDamage", _ => true).On("get_CriticalChance", _ => 20).On(changed, _ => to);
        _hud.ShowKalnUnitInfoBarHud(unit.Object);
        Step(0.05f);
        Assert.Equal(Engine.Views.Theme.Color(color), _hud._infoBar.UnitInfoBar.GetInChildren<TextLabel>().First(label => label.ActiveAndEnabled && label.Text == told).Color);
    }

    /// <summary>The sign of what is for the hero himself is tapped twice, and nothing is spent where it would do nothing.</summary>
    [Theory, InlineData(TargetingRule.None, TargetingRule.None, 1, 1), InlineData(TargetingRule.None, TargetingRule.TargetIsEnemy, 1, 0), InlineData(TargetingRule.TargetIsEnemy, TargetingRule.None, 0, 0)]
    public void AnAbilityForItsOwnerIsUsedByItsSign(TargetingRule wrongWithCaster, TargetingRule wrongWithTarget, int expectedChosen, int expectedUsed)
    {
        UnitAbility ability = new(ActiveAbilityType.HolyBolt, TargetingOptions.SelfCastIfValidCasterTargetingOptions, new(new Level(1)), new(), 0, null);
        var (unit, chosen, used) = (new Entity((EntityId)7), 0, 0);
        _query.On("GetInvalidCasterReason", _ => Rule(wrongWithCaster)).On("GetInvalidTargetReason", _ => Rule(wrongWithTarget));
        // The listener selects the ability in the HUD, which the ring does not do by itself here.
        // The second tap thus meets an ability that is already selected and uses it on its owner,
        // without announcing the choice again.
        _hud.AbilityTapped += _ =>
        {
            chosen++;
            _hud.SelectAbilityInHud(ability);
        };
        _hud.AbilitySelfCasted += _ => used++;
        _hud.ShowAbilitySelectionHud(unit, null, [ability]);
        _selection.SelectedUnit = unit;
        for (var i = 0; i < 2; i++) _hud._abilitySelectionHud.Buttons[0].OnTap();
        Assert.Equal((expectedChosen, expectedUsed), (chosen, used));

        // A rule of type None stands for nothing being wrong. The query hands back an object even
        // then, so the HUD has to look at its type.
        static IBrokenTargetingRule Rule(TargetingRule type) => Fake<IBrokenTargetingRule>.New().On("get_Type", _ => type).Object;
    }

    [Fact]
    public void ATapInTheInfoBarExplainsTheUnitUntilTheNextTap()
    {
        var (strong, gone) = ((EntityId)21, (EntityId)22);
        // One of the two damage changes belongs to an effect that is missing from Effects. It must
        // drop out of the damage tooltip, where its 9 would have no name beside it.
        SettableVisualUnitData unit = new()
        {
            Damage = 40, InitialHealth = 100, Health = 70, Traits = new QMHashSet<UnitTrait> { UnitTrait.Flying }, Abilities = [], EffectIcons = [],
            DamageModifications = new() { [strong] = -5, [gone] = 9 }, Effects = new() { [strong] = new() { Type = EffectType.Bleeding, RemainingTurns = 2 } },
        };
        // An effect that has left the unit is not told.
        Assert.Equal(3, Lines(UnitTooltips.Damage(unit)).Length);
        // With no living effect in the group there is no tooltip at all. If one is left, as in the
        // next check, it is told and the missing one is passed over.
        Assert.Null(UnitTooltips.Effects(unit, new() { EffectIds = [gone] }));
        Assert.Equal("Bleeding", Lines(UnitTooltips.Effects(unit, new() { EffectIds = [strong, gone] }))[0]);

        _hud.ShowKalnUnitInfoBarHud(unit);
        Step(0.1f);
        var bar = _hud._infoBar;
        var portrait = bar.UnitInfoBar.Transform.Find("Portrait");
        portrait.Get<Button>().Clicked.Send();
        Step(0.1f);
        Assert.Contains("Flying", _tooltips.GetCurrentTooltip().Lines);
        // Being opened by a tap is a property of its own, so the check on the text above does not
        // cover it.
        Assert.True(portrait.Get<Explanation>().OpensByTap, "It sounds like it, too.");
        Release();
        Assert.False(_tooltips.IsAnyTooltipOpen());
    }

    /// <summary>Lessons hear that the player reads what a unit can do, and not what is upon it.</summary>
    [Fact]
    public void WhatAUnitCanDoIsToldBesideIt()
    {
        _hud.ShowKalnUnitInfoBarHud(new SettableVisualUnitData
        {
            InitialHealth = 100, Health = 70, Abilities = [Ability(ActiveAbilityType.HolyBolt)], EffectIcons = [new() { IconEffectType = EffectType.Bleeding, EffectIds = [(EntityId)21] }],
            Effects = new() { [(EntityId)21] = new() { Type = EffectType.Bleeding } },
        });
        Step(0.1f);
        var (bar, heard, read) = (_hud._infoBar, 0, "");
        bar.UnitInfoBar.PartTapped = () => heard++;
        // Abilities and effects both have signs called "Effect", the ability's first. They are
        // collected before the first tap, so that nothing the taps change in the tree can disturb
        // the loop.
        foreach (var sign in bar.UnitInfoBar.GetInChildren<Image>().Where(image => image.SceneObject.Name == "Effect").ToList())
        {
            sign.SceneObject.Get<Button>().Clicked.Send();
            Step(0.1f);
            read += $"{_tooltips.GetCurrentTooltip().Lines.Split('\n')[0]}, heard {heard}. ";
            Assert.False(bar.UnitInfoBar.IsHidden());
        }
        // The counter rises to 1 with the ability and stays there with the effect. That one string
        // checks the order, the names and who was told.
        Assert.Equal("Holy Bolt, heard 1. Bleeding, heard 1. ", read);
    }

    /// <summary>It stands where others have their people.</summary>
    [Fact]
    public void ATapOnWhatHoldsTheUnitExplainsThat()
    {
        // A taunting effect turns the place named "Faction" into a button. The word looked for is
        // the description registered in the constructor.
        _hud.ShowKalnUnitInfoBarHud(new SettableVisualUnitData { InitialHealth = 100, Health = 70, Abilities = [], EffectIcons = [], Effects = new() { [(EntityId)21] = new() { Type = EffectType.Duel_Taunt } } });
        Step(0.1f);
        _hud._infoBar.UnitInfoBar.Transform.Find("Faction").Get<Button>().Clicked.Send();
        Assert.Contains("Provoked", _tooltips.GetCurrentTooltip().Lines);
    }

    [Fact]
    public void WhoHasNoWordsOfHisOwnHasThoseOfWhomHeLooksLike()
    {
        // The table describes only "giant". The twin has another id but the same visual id, and
        // the text must be found through the latter.
        var twin = Fake<IUnitModel>.New().On("get_Id", _ => "giantTwin").On("get_VisualId", _ => "giant").On(nameof(IUnitModel.GetProperties), _ => new UnitProperties()).On(nameof(IUnitModel.GetStats), _ => new UnitStats());
        Assert.Contains("Lives on the hill", Lines(UnitTooltips.Unit(Fake<IVisualUnitData>.New().On("get_UnitModel", _ => twin.Object).Object)));
    }

    [Theory, InlineData(1, 7, false), InlineData(640, 0, false), InlineData(640, 7, true)]
    public void ThePortraitTellsHowStrongTheUnitIs(int power, int level, bool isTold)
    {
        var ogre = Fake<IUnitModel>.New().On("GetPower", _ => power).On("GetLevel", _ => level).On(nameof(IUnitModel.GetProperties), _ => new UnitProperties()).On(nameof(IUnitModel.GetStats), _ => new UnitStats());
        // Both numbers are needed: a power of 1 or a level of 0 leaves the line out. The line is
        // recognised by how its text in the constructor's table begins.
        Assert.Equal(isTold, Array.Exists(Lines(UnitTooltips.Unit(Fake<IVisualUnitData>.New().On("get_UnitModel", _ => ogre.Object).Object)), line => line.StartsWith("Level ")));
    }

    /// <summary>Otherwise nobody understands why a strong hero would do it so little harm.</summary>
    [Theory, InlineData(1, 0), InlineData(5, 1)]
    public void AGroupTellsWhatAHitCanDoToIt(int members, int lines)
    {
        SettableVisualUnitData unit = new()
        {
            Abilities = [], EffectIcons = [], Traits = new QMHashSet<UnitTrait>(), UnitModel = Fake<IUnitModel>.New().On("GetStats", _ => new UnitStats { NumberOfMembers = members }).Object,
        };
        // The whole line is compared and counted, so a group is told exactly once, and a unit with
        // a single member not at all.
        Assert.Equal(lines, UnitTooltips.All(unit, null).Split('\n').Count(line => line == $"A group of {members}"));
    }

    /// <summary>An enemy's ability that waits one more turn of his is not there yet when he plays next.</summary>
    [Theory, InlineData(7, 1), InlineData(8, 2)]
    public void WhileOthersPlayTheNextTurnCountsForWhatWaits(int playing, int turns)
    {
        UnitView unit = new(null, null, null, null, null, null, 1, null, null, null, null, null, isBoss: false, EntityId.NO_ENTITY, isPvpEnemyUnit: false);
        unit.ChangeOwner((EntityId)7, isFriend: false);
        // The unit belongs to player 7 and its ability waits one turn. While 7 plays, that one
        // turn is the answer; while 8 plays, the turn of 7 that comes next is still to be waited
        // through, so it is 2.
        BattleNumbers numbers = new(null, null, null, null, Fake<IVisualBattleQuery>.New().On(nameof(IVisualBattleQuery.GetCurrentPlayerEntityId), _ => (EntityId)playing).Object);
        Assert.Equal(turns, numbers.GetTurnsUntilReady(unit, Fake<IUnitAbility>.New().On("get_CooldownTurns", _ => 1).Object));
    }

    [Fact]
    public void AnOpenInfoBarStaysOpenForWhateverIsLookedAtNext()
    {
        var (bar, closed) = (_hud._infoBar.UnitInfoBar, KalnInfoBarHud.Height);
        SettableVisualUnitData flying = new() { InitialHealth = 100, Health = 70, Abilities = [], Traits = new QMHashSet<UnitTrait> { UnitTrait.Flying } };
        Look(flying);
        Assert.Equal(closed, bar.RectTransform.Rect.Height);
        bar.ToggleButton.Clicked.Send();
        Step(0.1f);
        var onTheWay = bar.RectTransform.Rect.Height;
        Step(0.1f);
        Step(0.1f);
        var open = bar.RectTransform.Rect.Height;
        // The height grows over several frames. After 0.1 seconds it lies between the two ends, so
        // a later check of the open height needs more than one short Step.
        Assert.True(closed < onTheWay && onTheWay < open);
        Assert.Contains(bar.GetInChildren<TextLabel>(), label => label.ActiveAndEnabled && label.Text.Contains("Flying"));

        // Between two units it is not seen to close.
        bar.Hide();
        // Hide is only a request until the next frame, and the two properties tell the difference.
        // A unit shown before then keeps the bar open: after 0.1 seconds it has its full height,
        // where opening from closed would still be on the way.
        Assert.True(bar.IsOrWillBeHidden() && !bar.IsHidden());
        Look(flying);
        Assert.Equal(open, bar.RectTransform.Rect.Height);

        // It has nothing to add about whoever has only health.
        Look(new() { InitialHealth = 100, Health = 70, Abilities = [] });
        Assert.False(bar.ToggleButton.SceneObject.ActiveSelf);
        Assert.Equal(closed, bar.RectTransform.Rect.Height);

        _hud.HideKalnInfoBarHud();
        Step(0.1f);
        Assert.True(bar.IsHidden());
        // This time the bar has been hidden for real, with frames in between. It then starts
        // closed, even for a unit that has something to add.
        Look(flying);
        Assert.Equal(closed, bar.RectTransform.Rect.Height);

        void Look(SettableVisualUnitData unit)
        {
            _hud.ShowKalnUnitInfoBarHud(unit);
            Step(0.1f);
        }
    }

    [Theory]
    [InlineData(EffectType.BossAdjutant, 1, "3"), InlineData(EffectType.BossAdjutant, 2, ""), InlineData(EffectType.Bleeding, 1, "")]
    public void TheSignOfAnEffectTellsItsLevel(EffectType type, int count, string level)
    {
        EntityId[] ids = [.. Enumerable.Range(31, count).Select(id => (EntityId)id)];
        SettableVisualUnitData unit = new() { InitialHealth = 100, Health = 70, Abilities = [], Effects = [], EffectIcons = [new() { IconEffectType = type, EffectIds = [.. ids] }] };
        // Every effect has level 3, so an empty label does not come from a missing level. It is
        // left empty where the sign stands for two effects, or for a kind of effect whose level is
        // not told.
        foreach (var id in ids) unit.Effects[id] = new() { Type = type, CurrentLevel = 3 };
        _hud.ShowKalnUnitInfoBarHud(unit);
        Step(0.1f);
        Assert.Equal(level, _hud._infoBar.UnitInfoBar.Transform.Find("Effect").GetInChildren<TextLabel>().Single().Text);
    }

    /// <summary>Whoever hides the menu's button for a while does not bring back one that is hidden for longer.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void TheMenusButtonIsHiddenForAsLongAsAnybodyWants(bool isNewer)
    {
        // A HUD of its own is needed, because the unlocker is handed over in Init and its answer
        // decides between the older and the newer button.
        var hud = new Menu<KalnGameHud>(it => it.Init(null, _flyouts.Object, new(), Fake<IFeatureUnlocker>.New().On("ShouldShowConnectButtonInGame", _ => isNewer).Object)).Get();
        hud.SetupBattle(Fake<IGameModeSource>.New().On("get_Options", _ => new GameModeOptions()).Object, new(), new(), new());
        // The argument says whether the button shall be visible, so hide(false) hides it and
        // hide(true) brings it back.
        Action<bool> hide = isNewer ? hud.TemporarilyChangeSettingsButtonVisibilityNew : hud.TemporarilyChangeSettingsButtonVisibility;
        List<bool> seen = [];
        // The fourth step is the one that matters: hide(true) must not show the button while
        // HideMiscButtons still holds it back. Only the fifth, which lifts that, makes it appear.
        foreach (var change in (Action[])[() => hide(false), () => hide(true), () => hud.HideMiscButtons(true), () => hide(true), () => hud.HideMiscButtons(false)])
        {
            change();
            seen.Add(hud.SettingsButton.SceneObject.ActiveSelf);
        }
        Assert.Equal([false, true, false, false, true], seen);
    }

    [Theory]
    [InlineData(PlayerType.Human, true), InlineData(PlayerType.Network, true), InlineData(PlayerType.AI, false)]
    public void OnlyTheComputerKeepsItsAmmunitionSecret(PlayerType owner, bool isTold)
    {
        _query.On("GetPlayerTypeForEntity", _ => owner).On("GetPlayerAmmoFromMachine", _ => 17);
        _hud.ShowKalnUnitInfoBarHud(new SettableVisualUnitData
        {
            Id = (EntityId)9, InitialHealth = 100, Health = 70, Effects = [], EffectIcons = [], UnitModel = Fake<IUnitModel>.New().On("IsMachineOfWar", _ => true).Object,
            Abilities = [new UnitAbility(ActiveAbilityType.HolyBolt, TargetingOptions.DefaultAbilityDamageOptions, new(new Level(1)), new(), 0, ammoCost: 3)],
        });
        Step(0.1f);
        // 17 occurs in no other number of this unit, so a visible label that contains it can only
        // be the ammunition.
        Assert.Equal(isTold, _hud._infoBar.UnitInfoBar.GetInChildren<TextLabel>().Any(label => label.SceneObject.ActiveInHierarchy && label.Text.Contains("17")));
    }

    [Fact]
    public void LootHasItsSignHoweverMuchIsUponTheUnit()
    {
        // The chance of 12.5 is told with two decimals. The amounts come from the smallest and the
        // largest, 20 to 40, and not from the 30 of the reward itself.
        PossibleReward gold = new() { Reward = Reward.ForResource(ResourceType.gold, 30), HasProbability = true, Probability = 12.5, MinAmount = 20, MaxAmount = 40 };
        // Twenty effect signs compete for the room in the bar. The loot's sign must still be
        // there, and it is the last of those called "Effect".
        SettableVisualUnitData unit = new()
        {
            InitialHealth = 100, Health = 70, Abilities = [], Effects = [], EffectIcons = [.. Enumerable.Range(0, 20).Select(_ => new UnitEffectGroup { IconEffectType = EffectType.Bleeding, EffectIds = [] })],
            UnitModel = Fake<IUnitModel>.New().On("GetLootRewards", _ => new List<PossibleReward> { gold }).Object,
        };
        _hud.ShowKalnUnitInfoBarHud(unit);
        Step(0.1f);
        var bar = _hud._infoBar;
        bar.UnitInfoBar.GetInChildren<Image>().Last(image => image.SceneObject.Name == "Effect").SceneObject.Get<Button>().Clicked.Send();
        Assert.Contains("\n12.50%\n", _tooltips.GetCurrentTooltip().Lines);
        Assert.Contains("20 to 40", _tooltips.GetCurrentTooltip().Lines);
        // A number nobody supplied is told as 0 in this form of Describe. The sentence stays,
        // unlike in the texts about effects, where a sentence without its number is left out.
        Assert.Equal("3 crows, 0 more damage", BattleNumbers.Describe("{[nrOfProjectiles]} crows, {[extraDmg]} more damage", new Dictionary<AbilityVarOrConst, int> { [AbilityConstantType.nrOfProjectiles] = 3 }));
    }

    [Fact]
    public void EffectsTellTheNumbersThatAreKnown()
    {
        AbilitiesConfiguration abilities = new();
        abilities.PassiveAbilities[TriggeredAbilityType.BleedingDamage] = new(AbilityConstantType.hpPct, 7);
        abilities.PassiveAbilities[TriggeredAbilityType.PowerUp_Damage] = new(AbilityConstantType.dmgPct, 12);
        AbilityConfiguration fire = new();
        // One value for each level. The surroundings name level 2, so the second value, 9, is the
        // one expected for the fire on the ground.
        fire.Add(AbilityVariableType.hpPct, new List<int> { 4, 9 });
        abilities.EnvironmentAbilities[new(TriggeredAbilityType.EnvFireTileDamage)] = fire;
        EnvironmentAbilitiesConfiguration surroundings = new() { EnvironmentAbilities = { new() { ConfigId = TriggeredAbilityType.EnvFireTileDamage, Level = new(2) } } };
        // These numbers come from the running battle and are the same for whatever effect is asked
        // about, which is why "Now 4." ends all four results. The null for passive abilities
        // leaves those to the configuration.
        var live = Fake<ILocalizationQuery>.New().On("GetEffectLocalizationData", _ => new Dictionary<AbilityParam, int> { [AbilityLocaParamType.extraDmgCurrent] = 4 })
            .On("GetPassiveAbilityLocalizationData", _ => null);
        BattleNumbers numbers = new(abilities, new() { LumivexDmgBonusPct = 30 }, surroundings, live.Object);
        // Every sentence needs a different number, so the result shows which ones were known.
        // HpPct and hpPct differ only in their first letter and are different marks: bleeding
        // fills the first and burning ground the second.
        const string Text = "Hurts. {[HpPct]}% of it. {[hpPct]} from the ground. {[dmgPct]}% harder. {[extraDmgPct]}% more! Now {[extraDmgCurrent]}.";
        SettableVisualUnitData unit = new();

        string Describe(EffectType type, AbilityType? source = null) => numbers.Describe(unit, new() { Type = type, SourceAbility = source }, Text);
        // No source ability is given here, so the 7% has to be found from the type of the effect
        // alone.
        Assert.Equal("Hurts. 7% of it. Now 4.", Describe(EffectType.Bleeding));
        Assert.Equal("Hurts. 30% more! Now 4.", Describe(EffectType.Lumivex));
        // What was found on the board is no longer there.
        Assert.Equal("Hurts. 12% harder. Now 4.", Describe(EffectType.PowerUp_Damage, TriggeredAbilityType.PowerUp_Damage));
        Assert.Equal("Hurts. 9 from the ground. Now 4.", Describe(EffectType.Fire, TriggeredAbilityType.EnvFireTileDamage));
    }

    [Fact]
    public void AGeneralSignTellsWhatEachEffectOfItDoes()
    {
        var (aim, block) = ((EntityId)31, (EntityId)32);
        SettableVisualUnitData unit = new()
        {
            BlockDamage = 11,
            Effects = new() { [aim] = new() { Type = EffectType.Bleeding, RemainingTurns = 2 }, [block] = new() { Type = EffectType.Lumivex, RemainingTurns = 1 } },
            ViewEffects =
            {
                [ViewEffectType.GenericBuff] = new()
                {
                    ContributingEffects = [new() { EffectId = aim, isStatModifier = true, StatType = StatType.CriticalChance, StatValue = 15 },
                        new() { EffectId = block, isStatModifier = true, IsChain = true, StatType = StatType.BlockChance, StatValue = 20 }],
                },
            },
        };
        // The first row, above the effects, is skipped. Each effect then gives its name, its own
        // text and its turns: 15 goes into the percentage text, while a block chance of 20 has a
        // text of its own that also takes the unit's block damage of 11.
        Assert.Equal("Bleeding: +15%. 2 turns.|Lumivex: 20% to block 11. 1 turns.", string.Join('|', Lines(UnitTooltips.ViewEffect(unit, ViewEffectType.GenericBuff, null))[1..]));
    }

    [Fact]
    public void WhatHasASignAlsoHasWordsForIt()
    {
        // Unlike the other tests, this one reads the texts from the game's content folder and not
        // from the table in the constructor. It can therefore fail because of a change in the
        // content alone.
        var texts = ContentTexts.Read(Path.GetDirectoryName(ContentFolder.Of("game"))).Texts;
        // An effect counts as having a sign if it has its own icon or is shown under the general
        // buff or debuff. Whoever adds such an effect must also add its description term.
        Assert.DoesNotContain(Enum.GetValues<EffectType>(), effect =>
            (StaticBattleRules.Effect.HasUniqueIcon(effect) || StaticBattleRules.Effect.IsUnitEffectShownAsGenericBuff(effect) || StaticBattleRules.Effect.IsUnitEffectShownAsGenericDebuff(effect))
            && !texts.ContainsKey(KalnLocalization.UnitEffects.DescriptionTerm(effect)));
    }

    /// <summary>
    /// Sends the rows through the real tooltip and reads back what it shows, so tests compare
    /// finished text. It closes the open tooltips afterwards; a test that wants to look at one of
    /// those must do so before calling this.
    /// </summary>
    private string[] Lines(DynamicTooltipDefinition rows)
    {
        _tooltips.ShowDynamicTooltip(_hud.SceneObject, ArrowPosition.Down, rows, false);
        var lines = _tooltips.GetCurrentTooltip().Lines.Split('\n');
        _tooltips.HideCurrentTooltips(false);
        return lines;
    }

    /// <summary>
    /// The last argument is the ammunition cost, null here. Tests about ammunition either build
    /// their own ability or change its state afterwards.
    /// </summary>
    private static UnitAbility Ability(ActiveAbilityType type) => new(type, TargetingOptions.DefaultAbilityDamageOptions, new(new Level(1)), new(), 0, null);
    /// <summary>
    /// Counts calls to the battle query only. Calls to the views or the flyouts are counted where
    /// they are needed.
    /// </summary>
    private int Count(string operation) => _query.Calls.Count(call => call.Operation == operation);

    /// <summary>
    /// A whole tap close to the corner of the screen, used as a tap elsewhere. Touching and lifting
    /// lie in separate frames, so that the HUD sees both.
    /// </summary>
    private void Release()
    {
        Devices.Simulate(new Finger(1, new(5, 5), TouchPhase.Began));
        Step(0.1f);
        Devices.Simulate(new Finger(1, new(5, 5), TouchPhase.Ended));
        Step(0.1f);
    }

    /// <summary>
    /// Runs whole frames until at least the given time has passed: 0.1 seconds are two frames of
    /// 0.05, and 0.6 seconds with a frame of 0.6 are a single one. A time of zero runs none, so
    /// nothing that waits for a frame would happen.
    /// </summary>
    private void Step(float seconds, float frame = 0.05f)
    {
        for (float time = 0; time < seconds; time += frame) _world.Step(frame);
    }
}
