/*
 * Checks how terms, numbers, times and names become the words that players read. The constructor
 * starts a small table of texts before each test, and tests that need another language or other
 * texts start their own table over it. Texts are read in three ways: as a finished string, through
 * a label, or by HudTexts, which does the same for calls that write to a label. Two tests search
 * more widely: one calls the localization methods by reflection, the other reads source files,
 * both looking for names that could be taken for mark-up.
 */
using System.Reflection;
using System.Text.RegularExpressions;
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class LocalizationTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    /// <summary>
    /// Holds just enough texts for the tests. An ending such as -AMOUNT1 marks the form for that
    /// value, and places are written both as {NAME} and as {[NAME]}. A text that begins with an
    /// underscore and one that is blank are there on purpose, as examples of texts that count as
    /// missing.
    /// </summary>
    public LocalizationTests() => Terms.Start(new()
    {
        Language = "en",
        Texts =
        {
            ["RawText"] = "{[TEXT]}", ["UI/Wins"] = "{AMOUNT} wins", ["UI/Wins-AMOUNT1"] = "One win", ["UI/Tries"] = "{[AMOUNT]} wins", ["UI/Tries-AMOUNT1"] = "One win", ["UI/Open"] = "_to do",
            ["UI/Score"] = "{A} won, {B} lost", ["UI/Score-A1-B1"] = "One each", ["UI/Score-B1"] = "{A} won, one lost",
            ["UI/Said"] = "{[WHO]}: {[TEXT]}", ["Units/neth"] = "Neth", ["S/StyledText_Guild"] = "own {[TEXT]}", ["S/StyledText_Enemy"] = "foe {[TEXT]}", ["UnitEffects/TileFire_Description"] = "It burns", ["Abilities/Blank_Name"] = " ",
            ["S/List_WithAnd_2"] = "{[ENTRY1]} and {[ENTRY2]}", ["UI/Time_Minutes"] = "{0}m", ["UI/Time_Hours"] = "{0}h", ["UI/Time_Days"] = "{0}d", ["UI/Time_Seconds"] = "{0}s",
            ["Abilities/SwampBlockMovement_Description"] = "{0}% more damage", ["Abilities/FirstAidHeal_CurrentLevelDescription"] = "Heals {[HealPercentage]}% {[S/Health]}", ["S/Health"] = "health",
            ["UI/Guilds_Event_Msg_Join"] = "{0} has joined", ["UI/GuildsScreen_GiftsReceivedPopup_DonorDonatedAmount"] = "{1}: {0}",
        },
    });

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData(1, "One win")]
    [InlineData(2, "2 wins")]
    public void ANumberChoosesTheFormOfAText(int amount, string expected)
    {
        StringReplaceParameters parameters = new();
        parameters.AddOrReplaceParameter("AMOUNT", amount);
        // The prefix "term:" is accepted and left out of the search. For 1 the form
        // UI/Wins-AMOUNT1 is found; for 2 there is none, so the plain text is used.
        Assert.Equal(expected, KalnLocalization.GetTranslatedString("term:UI/Wins", parameters));
        var label = new SceneObject("Line", typeof(TextLabel), typeof(Localize)).Get<Localize>()!;
        // Shows the other amount first, 2 before 1 or 1 before 2. The second call must choose the
        // form anew instead of keeping the one the label already has.
        label.Show("UI/Tries", ("AMOUNT", 3 - amount));
        label.Show("UI/Tries", ("AMOUNT", amount));
        // HudTexts gets the amount as a string here, and it must choose the same form as the
        // number does.
        Assert.Equal((expected, expected), (label.Label.Text, HudTexts.Get("UI/Tries", ("AMOUNT", $"{amount}"))));
    }

    [Theory]
    [InlineData("en", true, "12,345/50,000")]
    [InlineData("de", true, "12.345/50.000")]
    [InlineData("de", false, "12345/50000")]
    public void NumbersAreGroupedOnlyWhereATextAsksForIt(string language, bool isGrouped, string expected)
    {
        Terms.Start(new() { Language = language, Texts = { ["UI/ProgressBarProgress"] = "{[CURRENT]}/{[MAX]}", ["UI/ForcedRewardAmount"] = "+{[REWARD_AMOUNT]}" } });
        Terms.Language = language;
        // Get lets the method write to a label and returns the words that come out, so methods
        // without a result can be compared as well.
        Assert.Equal(expected, HudTexts.Get(label => KalnLocalization.Ui.ProgressBar(label, 12_345, 50_000, isGrouped)));
        // This text never asks for grouping, so the amount stays 12345 in both languages.
        Assert.Equal("+12345", KalnLocalization.Ui.ForcedRewardAmountTranslation(12_345));
    }

    [Theory]
    [InlineData("en", "1,234,567", "0.50", "12/31/2026")]
    [InlineData("de", "1.234.567", "0,50", "31.12.2026")]
    [InlineData("fr", "1 234 567", "0,50", "31/12/2026")]
    public void EachLanguageHasItsWayToWriteNumbersAndDates(string language, string large, string small, string date)
    {
        Terms.Start(new() { Language = language });
        Terms.Language = language;
        // French groups its digits with a no-break space, which is turned into a plain one so that
        // the expected text can be typed. Decimals writes two places, so 0.5 becomes 0.50 or 0,50.
        Assert.Equal((large, small, date), (Numbers.Write(1_234_567).Replace('\u00A0', ' '), Numbers.Decimals(0.5), Numbers.Write(new DateTime(2026, 12, 31))));
    }

    /// <summary>Values are never searched for places, and a text that asks for more than there are stays as it was written.</summary>
    [Theory]
    [InlineData("{0:N0} of {1}", "12.345 of {0}")]
    [InlineData("{0} of {2}", "{0} of {2}")]
    public void ATextNumbersItsValues(string text, string expected)
    {
        Terms.Start(new() { Language = "de", Texts = { ["UI/Line"] = text } });
        Terms.Language = "de";
        // The second value looks like a place itself. It must come out as {0} and not be filled
        // with 12.345. In the other row the text asks for a third value that is not given, and so
        // it stays untouched.
        Assert.Equal(expected, HudTexts.Format("UI/Line", 12_345, "{0}"));
    }

    [Theory]
    [InlineData(1, 1, "One each")]
    [InlineData(3, 1, "3 won, one lost")]
    [InlineData(3, 2, "3 won, 2 lost")]
    public void TwoNumbersChooseTheFormOfAText(int a, int b, string expected)
    {
        // The form that fits both numbers goes before one that fits a single number. 1 and 1 find
        // UI/Score-A1-B1, 3 and 1 find UI/Score-B1, and 3 and 2 fall back to the plain text.
        StringReplaceParameters parameters = new();
        parameters.AddOrReplaceParameter("A", a);
        parameters.AddOrReplaceParameter("B", b);
        Assert.Equal(expected, KalnLocalization.GetTranslatedString("UI/Score", parameters));
    }

    /// <summary>Labels always learn its names; finished texts do only while it is there.</summary>
    [Fact]
    public void TextsNameTheEventThatRuns()
    {
        Terms.Start(new() { Language = "en", Texts = { ["HRE/name_LEG_vuo"] = "Return of the Vuo" } });
        // The answer below reads this variable anew each time, so the event can appear in the
        // middle of the test.
        var isVisible = false;
        LegendaryEventLocalizationParameterManager legend = new(Fake<ILegendaryEventProgression>.New().On(nameof(ILegendaryEventProgression.GetFactionId), _ => "vuo")
            .On(nameof(ILegendaryEventProgression.GetVisibleLiveEventComponent), _ => isVisible).Object);
        // The terms are built from the faction's id, even while the event is not visible.
        // G_SE_NAME is none of this manager's names and gives null, which leaves it to others.
        Assert.Equal(["HRE/name_LEG_vuo", "HRE/hreShards_LEG_vuo_One", "HRE/hreCurrency_vuo_One", null], new[] { "G_LEG_NAME", "G_HRE_SHARD", "G_HRE_CURRENCY", "G_SE_NAME" }.Select(legend.GetParameterValue));
        // The method is static and is given no manager, so it depends on the one made above. As
        // the event is not visible yet, the place stays in the text as it was.
        Assert.Equal("{[G_LEG_NAME]}!", LegendaryEventLocalizationParameterManager.ReplaceParametersManually("{[G_LEG_NAME]}!"));
        isVisible = true;
        // Here the value is a translated name and not the term that GetParameterValue returns.
        Assert.Equal("Return of the Vuo!", LegendaryEventLocalizationParameterManager.ReplaceParametersManually("{[G_LEG_NAME]}!"));
    }

    /// <summary>Two who share a device have to know whose turn it is.</summary>
    [Theory, InlineData(7, "7", "Player"), InlineData(7, "7 8", "Player1"), InlineData(8, "7 8", "Player2"), InlineData(9, "7 8", "Player")]
    public void ATurnNamesItsPlayer(int player, string people, string expected) => Assert.Equal(
        $"UI/BattleHUD_TurnIndicator_{expected}", HudTexts.Turn((KalnBattle.EntityId)player, isPlayedHere: true, isAlly: false, [.. people.Split(' ').Select(it => (KalnBattle.EntityId)int.Parse(it))]).Term);

    [Theory, InlineData(3, 5, "3–5"), InlineData(4, 4, "4")]
    public void ARangeNamesBothEndsWhereTheyDiffer(int least, int most, string expected) => Assert.Equal(expected, HudTexts.Range(least, most));

    [Fact]
    public void WhatPlayersTypeIsShownAsTheyTypedIt()
    {
        var label = new SceneObject("Line", typeof(TextLabel), typeof(Localize)).Get<Localize>()!;
        // The three stand for what could go wrong: a name that equals a term, one with mark-up,
        // and one that looks like a place for another value.
        foreach (var typed in (string[])["Units/neth", "<size=900%>I", "{[TEXT]}"])
        {
            label.Show("UI/Said", ("WHO", PlayerText.Of(typed)), ("TEXT", "hello"));
            // PlayerText breaks up mark-up with a carriage return behind the bracket, which nobody
            // sees. It is taken out here to compare what the player typed, so Units/neth must not
            // turn into Neth.
            Assert.Equal($"{typed}: hello", label.Label.Text.Replace("\r", ""));
            // Looks at the text as the label holds it: the tag must be broken there.
            Assert.DoesNotContain("<size", label.Label.Text);
        }
    }

    /// <summary>A name is what somebody else has typed: each text keeps it from being read as mark-up itself, so that no caller can forget it.</summary>
    [Fact]
    public void NoTextReadsANameAsMarkUp()
    {
        // Decides by the name of a parameter whether it holds something typed by a person: it ends
        // in one of these names, or it is exactly "tag". A new method is covered by this test if
        // its parameter follows that pattern.
        Regex ofSomebody = new("(player|guild|user|leader|display)Name$|^tag$", RegexOptions.IgnoreCase);
        var texts = Within(typeof(KalnLocalization)).SelectMany(type => type.GetMethods(BindingFlags.Public | BindingFlags.Static))
            .Where(text => text.GetParameters().Any(it => it.ParameterType == typeof(string) && ofSomebody.IsMatch(it.Name!))).ToList();
        // If the classes or parameters were renamed so that nothing matches, the test below would
        // pass without testing anything.
        Assert.NotEmpty(texts);
        // A method is listed as faulty if no turn shows the broken tag, or if any turn shows the
        // whole one. The first condition also catches a method that drops the name. Failing
        // methods appear by class and name.
        Assert.Equal([], texts.Where(text => !Enumerable.Range(0, 12).Select(i => Say(text, i)).Any(said => said.Contains("<\rb>Ann"))
            || Enumerable.Range(0, 12).Any(i => Say(text, i).Contains("<b>"))).Select(text => $"{text.DeclaringType!.Name}.{text.Name}"));

        // Goes down through public nested classes to any depth, with each class before those
        // inside it.
        static IEnumerable<Type> Within(Type type) => type.GetNestedTypes().SelectMany(Within).Prepend(type);

        // Of a list of possible values each gets its turn.
        string Say(MethodInfo text, int turn)
        {
            // Each call gets a fresh label, so words left by another method cannot pass for its
            // own.
            var label = new SceneObject("Line", typeof(TextLabel), typeof(Localize)).Get<Localize>()!;
            // Builds arguments from the parameter types: names get mark-up, other strings plain
            // words, and what is unknown gets null. An enum gives its value at turn modulo its
            // length, so twelve turns reach all values of an enum with up to twelve.
            var values = text.GetParameters().Select(it => it.ParameterType switch
            {
                var type when type == typeof(Localize) => label,
                var type when type == typeof(string) => ofSomebody.IsMatch(it.Name!) ? "<b>Ann" : "any",
                { IsEnum: true } type => type.GetEnumValues() is var all ? all.GetValue(turn % all.Length) : null,
                { IsValueType: true } type => Activator.CreateInstance(type),
                _ => null,
            }).ToArray();
            // Takes the returned string, or else the label's text when the method writes there. A
            // method may refuse an enum value with ArgumentOutOfRangeException, which counts as
            // saying nothing in that turn. Other exceptions go on and fail the test.
            try { return text.Invoke(null, values) as string ?? label.Label.Text; }
            catch (TargetInvocationException e) when (e.InnerException is ArgumentOutOfRangeException) { return ""; }
        }
    }

    /// <summary>The same of names that stand alone on a label.</summary>
    [Fact]
    public void NoLabelReadsANameAsMarkUp()
    {
        // Climbs from the folder of the running tests to the one that holds the solution, since
        // the sources lie below it. Without such a folder the climb ends in an exception, not in
        // an empty search.
        var root = AppContext.BaseDirectory;
        while (!File.Exists(Path.Combine(root, "Kaln.slnx"))) root = Path.GetDirectoryName(root)!;
        // An input field shows all as it is.
        Regex name = new(@"(?<![fF]ield)\.Text = (?!.*(PlayerText|KalnLocalization)\.).*\b(\w*(player|guild|user|display|opponent|enemy)Name|name|username|GetName\(\))(?!\w)", RegexOptions.IgnoreCase);
        // Reads the sources as text, line by line. A line like label.Text = model.UserName is
        // listed, but not when PlayerText or KalnLocalization comes after the equals sign. The
        // result names file and line, so a failure shows where to look.
        Assert.Equal([], from folder in (string[])["ui", "battleview", "tutorials"]
                         from file in Directory.EnumerateFiles(Path.Combine(root, "src/client", folder), "*.cs", SearchOption.AllDirectories)
                         from line in File.ReadLines(file)
                         where line.Contains(".Text = ") && name.IsMatch(line)
                         select $"{Path.GetFileName(file)}: {line.Trim()}");
    }

    [Fact]
    public void TermsThatStandForOthers()
    {
        // A value that is itself a term is translated before it is put in, so Units/neth becomes
        // Neth. "x" is no term and stays as it is.
        Assert.Equal(("own Neth", "foe x"), (HudTexts.Get(KalnLocalization.GetStyleText_Guild, "Units/neth"), HudTexts.Get(KalnLocalization.GetStyleText_Enemy, "x")));
        Assert.Equal("It burns", HudTexts.Get(KalnLocalization.ViewEffects.Description, KalnBattle.ViewEffectType.TileFire));
        // The name of this ability is in the table but consists of a space, and that must lead to
        // the same fallback as a missing text.
        Assert.Equal("Abilities/NotLocalized", KalnLocalization.Abilities.GetNameTerm("Blank"));
        // The first text has a numbered place. The second has a named one and also a term inside
        // brackets, S/Health, which is looked up and replaced by its own text.
        Assert.Equal(("25% more damage", "Heals 15% health"), (KalnLocalization.Abilities.SwampBlockMovementDescription(25), KalnLocalization.Abilities.FirstAidHealDescription(15)));
    }

    [Fact]
    public void TermsAndTimesAreMadeOfWhatTheyName()
    {
        // The same label serves all rows, which works because Say reads the term right after it
        // was set.
        var label = new SceneObject("Line", typeof(TextLabel), typeof(Localize)).Get<Localize>()!;
        (string Expected, string Term)[] rows =
        [
            ("Resources/gold_One_WithIcon", KalnLocalization.Resources.ResourceNameTermWithIconByPluralType("gold", PluralKind.One)),
            ("Resources/gold_Plural_WithIcon", KalnLocalization.Resources.ResourceNameTermWithIconByString("gold", 0)),
            ("Resources/TieredRewardPoints__One", KalnLocalization.Resources.TieredRewardPointsTermByPluralType(null, PluralKind.One)),
            ("Resources/xp_power_Title", Say(text => KalnLocalization.Resources.XpTitle(text, "power"))), ("Resources/xp_power_Description", Say(text => KalnLocalization.Resources.XpDescription(text, "power"))),
            ("UI/LinearHeroEvent_Screen_Rarity", Say(text => KalnLocalization.LinearHeroEvent.MainScreenTierCapped(text, KalnBattle.Rarity.Rare))),
            ("Offers/SubscriptionOffer_ExtraValueText_gems", Say(text => KalnLocalization.Subscription.SubscriptionOffer_ExtraValueText(text, "gems"))),
            ("Offers/SpecialOffer_SubtitleText_offer_hre_bundle_001_ValueTag", Say(text => KalnLocalization.Subscription.SubscriptionOffer_ExtraValueText(text, "offer_gemsSubscription_002"))),
            ("2h 5m", KalnLocalization.Time.FormatTime("2h", "5m")), ("5m", KalnLocalization.Time.FormatTime(null, "5m")), ("2h", KalnLocalization.Time.FormatTime("2h", "")),
        ];
        // Compares the columns as lists. Among the cases, an amount of 0 takes the plural, a
        // missing tier leaves two underscores in a row, one special offer leads to a term of its
        // own, and FormatTime drops whichever half is null or empty.
        Assert.Equal(rows.Select(row => row.Expected), rows.Select(row => row.Term));

        string Say(Action<Localize> say)
        {
            say(label);
            return label.Term;
        }
    }

    /// <summary>Numbers behind its marked words are those of the faction's ability.</summary>
    [Fact]
    public void MarkedWordsAboutExtraFightersKnowTheAbility()
    {
        var label = new SceneObject("Line", typeof(TextLabel), typeof(Localize)).Get<Localize>()!;
        // Taken from the label before the text is set, so the method must leave the ability on the
        // component that is already there and not on another one.
        var links = ClickableTextLinks.On(label.Label);
        StatefulAbilityConfiguration ability = new(new KalnBattle.AbilityState(2));
        KalnLocalization.SyncPvp.SyncPvp_BPP_FactionSummons_Tooltip_Decription(label, Fake<IUnitModel>.New().On("get_Id", _ => "neth").Object, 2, ability);
        // Asks for the same object, not an equal one, since the numbers behind the words are read
        // from it later.
        Assert.Same(ability, links.CurrentAbilityConfig);
    }

    /// <summary>Nobody reads of a loss as if it were a gain.</summary>
    [Fact]
    public void WordsTellInWhichDirectionItWent()
    {
        (Action<Localize> Say, string Expected)[] rows =
        [
            (text => KalnLocalization.Ui.BattleEndScreen_Pvp_RatingChange(text, 5), "UI/Pvp_RatingChangeOnVictory"), (text => KalnLocalization.Ui.BattleEndScreen_Pvp_RatingChange(text, -5), "UI/Pvp_RatingChangeOnDefeat"),
            (text => KalnLocalization.Ui.BattleEndScreen_Pvp_RatingChange(text, 0), "UI/BattleEndScreen_Pvp_RatingChange_Neutral"),
            (text => KalnLocalization.Ui.BattleEndScreen_Pvp_PositionChange(text, 2, null), "UI/BattleEndScreen_Pvp_PositionChange_Positive"),
            (text => KalnLocalization.Ui.BattleEndScreen_Pvp_PositionChange(text, -2, null), "UI/BattleEndScreen_Pvp_PositionChange_Negative"),
            (text => KalnLocalization.Ui.SyncPvp_BES_PositionChange(text, 2), "UI/SyncPvp_BES_PositionChange_Positive"), (text => KalnLocalization.Ui.SyncPvp_BES_PositionChange(text, -2), "UI/SyncPvp_BES_PositionChange_Negative"),
            (text => KalnLocalization.Ui.ResourcesBar_ActionAmount(text, 3), "UI/ResourcesBar_Action_Amount_Positive"), (text => KalnLocalization.Ui.ResourcesBar_ActionAmount(text, -3), "UI/ResourcesBar_Action_Amount_Negative"),
            (text => KalnLocalization.Ui.Leaderboard_Position(text, -1), "UI/LiveEventLeaderboard_YourPosition_Unranked"),
            // The best rank is 0.
            (text => KalnLocalization.GuildWars.EndOfWarRewardPopup_RankChange(text, 2, 5), "UI/GuildWars_WarEndRewardPopup_SeasonalWidget_Placement_RankUp"),
            (text => KalnLocalization.GuildWars.EndOfWarRewardPopup_RankChange(text, 5, 2), "UI/GuildWars_WarEndRewardPopup_SeasonalWidget_Placement_RankDown"),
            (text => KalnLocalization.GuildWars.EndOfWarRewardPopup_RankChange(text, 2, 2), "UI/GuildWars_WarEndRewardPopup_SeasonalWidget_Placement_NoChange"),
            (text => text.Term = KalnLocalization.GuildWars.EndOfWarRewardPopup_Disclaimer(win: true, participated: true, lastWar: false), "UI/GuildWars_WarEndRewardPopup_Tooltip_Disclaimer_WarWon"),
            (text => text.Term = KalnLocalization.GuildWars.EndOfWarRewardPopup_Disclaimer(win: false, participated: true, lastWar: false), "UI/GuildWars_WarEndRewardPopup_Tooltip_Disclaimer_WarLost"),
            (text => text.Term = KalnLocalization.GuildWars.EndOfWarRewardPopup_Disclaimer(win: true, participated: false, lastWar: false), "UI/GuildWars_WarEndRewardPopup_Tooltip_Disclaimer_NotElligible"),
        ];
        var label = new SceneObject("Line", typeof(TextLabel), typeof(Localize)).Get<Localize>()!;
        // The rows are run one after the other as they are compared, so the shared label holds the
        // term of the current row when it is read. Among them, 0 has a neutral term, a place of -1
        // means unranked, and not having taken part outweighs a victory.
        Assert.Equal(rows.Select(row => row.Expected), rows.Select(row =>
        {
            row.Say(label);
            return label.Term;
        }));
    }

    /// <summary>
    /// The words behind the first [PC] are taken, up to the next tag if there is one; without a tag
    /// the text stays whole. The tag must be written exactly so: [Pc] changes nothing and is
    /// reported.
    /// </summary>
    [Theory]
    [InlineData("Tap[PC]Click", "Click", "")]
    [InlineData("Tap[PC]Click[PC]Press", "Click", "")]
    [InlineData("Tap", "Tap", "")]
    [InlineData("Tap[Pc]Click", "Tap[Pc]Click", "Invalid platform tag in Tap[Pc]Click")]
    public void ATextCanHaveOtherWordsForPhones(string written, string expected, string fault)
    {
        List<string> faults = [];
        // Faults are reported through the world's log, so they are collected there. An empty
        // string in a row means that nothing may be logged.
        _world.Logged += (_, text, _) => faults.Add(text);
        TermTable table = new() { Texts = { ["UI/Do"] = written } };
        // Changes the table in place, which is why the text is read from the same table
        // afterwards.
        KalnLocalization.Languages.PostProcessLanguageSource(table);
        Assert.Equal((expected, fault), (table.Texts["UI/Do"], string.Join('\n', faults)));
    }

    [Fact]
    public void MissingTextsAndTimes()
    {
        var label = new SceneObject("Line", typeof(TextLabel), typeof(Localize)).Get<Localize>()!;
        // The terms are tried in order. The text of UI/Open begins with an underscore and counts
        // as not yet written, UI/Missing is not in the table, and so the third is taken.
        Assert.Equal("Units/neth", label.SetTermWithFallback("UI/Open", "UI/Missing", "Units/neth").Term);
        Assert.Equal("a and b", KalnLocalization.ListWithAnd(["a", "b"], it => it));
        // With hours as the scale, 25 hours are not turned into a day and an hour. Less than a
        // minute has words of its own instead of 0m.
        Assert.Equal(("25h", "<1m"), (KalnLocalization.Time.CompactTime(25, TimeStringUtil.TimeScale.Hours),
            KalnLocalization.Time.DaysOrHoursOrMinutesOrLessThanMinuteTimeFormat(TimeSpan.FromSeconds(30))));
    }

    /// <summary>Whoever reads it decides when to come back.</summary>
    [Theory]
    [InlineData(49, 30, 0, "2d 1h", "1h")]
    [InlineData(29, 30, 0, "1d 5h", "5h")]
    [InlineData(24, 0, 0, "1d 0h", "0h")]
    [InlineData(23, 59, 59, "23h 59m", "59m")]
    [InlineData(1, 0, 0, "1h 0m", "0m")]
    [InlineData(0, 1, 0, "1m 0s", "0s")]
    [InlineData(0, 0, 4.2, "5s", "")]
    public void TheTimeThatIsLeftIsToldInItsTwoLargestUnits(int hours, int minutes, double seconds, string expected, string below)
    {
        // Seconds are added apart because the constructor takes whole numbers and one row needs
        // 4.2.
        var left = new TimeSpan(hours, minutes, 0) + TimeSpan.FromSeconds(seconds);
        // Smaller units are cut off and not rounded: 49 hours 30 minutes give 2d 1h, and 23:59:59
        // gives 23h 59m. A second unit of zero is still told, as in 1d 0h. Below a minute the
        // seconds are rounded up, 4.2 to 5s, and there is no second unit.
        Assert.Equal((expected, below), (TimeStringUtil.GetPrimaryTimeLeft(left), TimeStringUtil.GetSecondaryTimeLeft(left)));
    }

    [Theory]
    [InlineData(29, 30, 0, "1d", "1d 5h 30m", "1d 5h")]
    [InlineData(5, 0, 0, "5h", "5h", "5h 0m")]
    [InlineData(0, 12, 7, "12m", "12m", "12:07")]
    public void PlacesWithLittleRoomTellTimesInTheirOwnWay(int hours, int minutes, int seconds, string largest, string all, string running)
    {
        TimeSpan time = new(hours, minutes, seconds);
        // Three formats for the same time. The first tells the largest unit alone. The second
        // lists days, hours and minutes but leaves out zeros, so 5 hours are 5h. The third tells
        // two units with their zeros, 5h 0m, and below an hour runs like a clock, 12:07.
        Assert.Equal((largest, all, running),
            (KalnLocalization.Time.DaysOrHoursOrMinutesOrSecondsFormat(time), KalnLocalization.Time.DaysHoursMinutesFormat(time), KalnLocalization.Time_DaysOrHoursOrMinutesOrSecondsFormat(time)));
    }

    /// <summary>A countdown ends with one, not with nothing.</summary>
    [Fact]
    public void ABegunSecondCounts() => Assert.Equal("5s", KalnLocalization.Time.DaysOrHoursOrMinutesOrSecondsFormat(TimeSpan.FromSeconds(4.2)));
}
