/*
 * Fills a debug page whose named states each open a sheet with one sort of tooltip, so that rows,
 * shapes and links can be checked by eye. A state makes a new scene object with a TooltipSheet,
 * calls Init with the menus and then one of the sheet's Show methods, in that order. For tooltips
 * made of rows, Open hands the sheet a callback, and the Add methods of the page write the rows
 * into the definition that the callback receives. The other Show methods bring their own content
 * and need no callback.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>All kinds of rows in tooltips.</summary>
public sealed class TooltipsPage : MenuPage
{
    /// <summary>
    /// The names label the entries of States, except Source, which names the scene object made for
    /// a sheet.
    /// </summary>
    public const string Texts = "Texts", Numbers = "Numbers", Unit = "Unit", Words = "Words", Wave = "Wave", Many = "Many", Restrictions = "Restrictions", Source = "Explained", Anywhere = "Where one taps", Shapes = "Shapes", Links = "Links and their ids";

    /// <summary>
    /// Read when "Show that" is pressed, so a changed number counts from the next press. The state
    /// Many ignores it and takes all units.
    /// </summary>
    private int _heroes = 12;

    public override string Name => "tooltips";

    /// <summary>
    /// Built anew at each access, so the upper limit follows the present number of units.
    /// </summary>
    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Heroes in a grid", 0, MadeUp.Menus.Player.UnitProgression.GetAllUnits().Count, () => _heroes, to => _heroes = to), new DebugButton("Show that", () => Open(MadeUp.Menus, rows => AddGrid(rows, MadeUp.Menus.Player.UnitProgression.GetAllUnits().Take(_heroes)))),
    ];

    /// <summary>
    /// An initializer can't use instance members, so the states work only with the menus they are
    /// given and with static methods. In the wave, the four units get i + 1 = 1, 2, 3, 4 and, by
    /// integer division, i / 2 = 0, 0, 1, 1.
    /// </summary>
    protected override (string, Action<MenuSystems>)[] States { get; } =
    [
        (Texts, menus => Open(menus, AddTexts)),
        (Numbers, menus => Open(menus, rows => AddNumbers(rows, menus.Player))),
        (Unit, menus => Open(menus, rows => rows.AddTitle(KalnLocalization.Ui.BattlePreviewPopup_EnemyTooltip_Stats).AddSeparator().AddUnit(menus.Player.UnitProgression.GetUnlockedUnits()[0]))),
        (Words, menus => Open(menus, AddWords)),
        (Wave, menus => Open(menus, rows => rows.Add(new DynamicTooltipWave(new(
            2, Round: 5, CurrentRound: 4, [.. menus.Player.UnitProgression.GetAllUnits().Take(4).Select((unit, i) => new WaveUnitState(unit, i + 1, i / 2, 0))],
            RecurringReward: new() { Reward = Reward.ForResource(ResourceType.gold, 120), MinAmount = 120, MaxAmount = 120 }))))),
        (Restrictions, menus =>
        {
            var units = menus.Player.UnitProgression;
            var heroes = units.GetIdsOfAllLockedAndUnlockedUnits(onlyReleased: true, excludeMachinesOfWar: true);
            // No result is taken from this call; the lines below go on with the same list. It
            // still has to hold at least eight ids then, as heroes[7] is read.
            CharacterRestrictionTooltipsExtension.FilterListToOnlyUnitWithGrandAlliance(units, heroes, "Dominion");
            // Opens a sheet without rows, only to have an object to which the next tooltip can
            // belong.
            Open(menus, _ => { });
            // Takes the last sheet found and the explanation on its sign. Both exist only because
            // Open ran before; otherwise the indexes would throw.
            menus.TooltipManager.ShowToolTipWithDeployableFactions(
                SceneObject.FindAll<TooltipSheet>()[^1].GetInChildren<Explanation>()[0].SceneObject,
                CharacterRestrictionTooltipsExtension.CreateUnitData(units, heroes.Select(id => new CharacterRestrictionTooltipsExtension.UnitIdWithHealth(id)), [heroes[7]]),
                units.GetFactionsFromGrandAlliance("Dominion"), text => text.Show("UI/CharacterRestrictions_Tooltip_Addendum_ForceDeploy"), spawnpointAmount: 4);
        }),
        (Many, menus => Open(menus, rows => AddGrid(rows, menus.Player.UnitProgression.GetAllUnits()))),
        (Anywhere, menus =>
        {
            // Open is not used here, as it ends in Show, which would add a sign with a tooltip of
            // its own.
            var page = new SceneObject(Source).Add<TooltipSheet>();
            page.Init(menus);
            page.ShowWhereTapped();
        }),
        (Shapes, menus =>
        {
            var page = new SceneObject(Source).Add<TooltipSheet>();
            page.Init(menus);
            page.ShowShapes();
        }),
        (Links, menus =>
        {
            // Unlike in the state Words, a tap on these links shows their ids instead of what they
            // explain.
            var page = new SceneObject(Source).Add<TooltipSheet>();
            page.Init(menus);
            page.ShowLinks();
        }),
    ];

    /// <summary>
    /// Shared by the states made of rows and by the button "Show that"; write alone decides what
    /// the tooltip contains.
    /// </summary>
    private static void Open(MenuSystems menus, Action<DynamicTooltipDefinition> write)
    {
        var page = new SceneObject(Source).Add<TooltipSheet>();
        page.Init(menus);
        page.Show(write);
    }

    private static void AddGrid(DynamicTooltipDefinition rows, IEnumerable<IUnitModel> heroes) => rows.AddTitle("UI/CharacterRestrictions_Tooltip_Header").Add(new DynamicTooltipUnitGrid(heroes));

    private static void AddTexts(DynamicTooltipDefinition rows)
    {
        rows.AddTitle(Say("Title")).AddSubtitle(Say("Subtitle")).AddTitle(Say("Title in the older look"), useOldText: true).AddSeparator()
            .AddDescription(Say("A description tells in one or two sentences what something is good for."))
            .Add(new DynamicTooltipDescription(Say("A description in a size of its own"), 40))
            .Add(new DynamicTooltipDescriptionWithCheckboxRight(Say("Something that is done")))
            .AddInfo(Say("A note")).AddInfo(Say("A note on a ground of its own"), withBackground: true).AddInfo(Say("A note in a colour"), textColor: Theme.Color("enemy+30"))
            .Add(new DynamicTooltipInfo(Say("A note from a quarter to three quarters"), true, new(0.25f, 0.75f), null))
            .Add(new DynamicTooltipDoubleTextInfo(Say("Before"), Say("after"), style2: DynamicTooltipDoubleTextInfo.Style.Green))
            .Add(new DynamicTooltipInfoWithTwoTags(Say("One tag"), Say("and another"), show2: true)).AddSpace()
            .Add(new DynamicTooltipInfoList([Say("A list"), Say("of notes")]))
            .Add(new DynamicTooltipTitleLeftAndRight(Say("Left"), Say("right"), Align.MiddleLeft, Align.MiddleRight, DynamicTooltipTitleLeftAndRight.ComponentVariant.Content))
            .Add(new DynamicTooltipLeftMiddleRight(Say("Left"), Say("middle"), Say("right"), true))
            .Add(new DynamicTooltipAccumulatedMaximum(Say("Gathered"), Say("240"), Say("At most"), Say("600")));

        static Action<Localize> Say(string text) => label => label.SetRawText(text);
    }

    /// <summary>
    /// Needs at least five units and five unlockable factions, as fixed indexes and ranges are read
    /// from both.
    /// </summary>
    private static void AddNumbers(DynamicTooltipDefinition rows, UserProgression player)
    {
        var units = player.UnitProgression.GetAllUnits().Select(unit => unit.Id).Take(5).ToArray();
        // Each face differs from the plain last one in what it sets, so the looks can be compared:
        // must deploy, wounded with 340 of 500, dead with 0 of 400, and greyed out.
        List<DynamicTooltipUnitGrid.UnitData> faces =
            [new(units[0], IsMustDeploy: true), new(units[1], Health: (340, 500)), new(units[2], IsAlive: false, Health: (0, 400)), new(units[3], IsGreyedOut: true), new(units[4])];
        // The first three factions are shown as allowed, the fourth and fifth as disallowed, so
        // none is in both rows. The two rewards cover a span (80 to 160) and a fixed amount (5 to
        // 5), with a whole and a fractional probability.
        rows.AddTitle("UI/CharacterRestrictions_Tooltip_Header").Add(new DynamicTooltipUnitGrid(faces)).AddSeparator()
            .Add(new DynamicTooltipAllowedFactions(player.UnitProgression.GetIdsOfUnlockableFactions()[..3])).Add(new DynamicTooltipDisallowedFactions(player.UnitProgression.GetIdsOfUnlockableFactions()[3..5]))
            .AddSeparator().Add(new DynamicTooltipMedal(Medal.Silver, GameMode.Campaign)).Add(new DynamicTooltipMedal(Medal.Platinum, GameMode.CampaignEvent))
            .AddSeparator().Add(new DynamicTooltipStat(new(UnitStats.DamageStat, 24))).Add(new DynamicTooltipStat(new(UnitStats.CritChanceStat, 15))).Add(new DynamicTooltipUpgradeStat(UnitStats.HealthStat))
            .Add(new DynamicTooltipPossibleRewards(
            [
                new() { Reward = Reward.ForResource(ResourceType.gold, 120), MinAmount = 80, MaxAmount = 160, HasProbability = true, Probability = 40 },
                new() { Reward = Reward.ForResource(ResourceType.gems, 5), MinAmount = 5, MaxAmount = 5, HasProbability = true, Probability = 2.5 },
            ]))
            .Add(new DynamicTooltipLegendaryEventObjective(label => label.SetRawText("Just done"),
                new() { WasJustCompleted = true, Objective = new() { ObjectiveType = BattleObjectiveType.NoDamageTakenByAnyHero, Score = 30 } }));
    }

    private static void AddWords(DynamicTooltipDefinition rows)
    {
        rows.AddTitle(label => label.SetRawText("Marked words tell more")).AddSeparator();
        // The cast gives the list its type, without which it could not be looped over. Each row
        // repeats the type and argument in plain text behind the marked words, as in "A tap
        // explains a trait: trait_tooltip, Flying."
        foreach (var (type, argument, words) in ((ClickableTextType, string, string)[])
        [
            (ClickableTextType.trait_tooltip, "Flying", "a trait"), (ClickableTextType.uniteffect_tooltip, "Bleeding", "an effect"), (ClickableTextType.damageprofile_tooltip, "Physical", "a weapon"),
            (ClickableTextType.alliance_tooltip, "Dominion", "an alliance"), (ClickableTextType.ability_summon_tooltip, "0", "whoever is called"),
            (ClickableTextType.tooltip, "UI/Unit_Stat_Description_Range", "any text"),
        ]) rows.AddDescription(label => label.SetRawText($"A tap explains {ClickableTextLinks.Mark(type, argument, words)}: {type}, {argument}."));
    }
}

/// <summary>An object in the middle of the window with a tooltip.</summary>
internal sealed class TooltipSheet : Screen
{
    /// <summary>
    /// Random pieces are cut from its start, so it has to stay longer than the largest fixed bound
    /// in Cut's calls, 40.
    /// </summary>
    private const string Lorem =
        "Lorem ipsum dolor sit amet, consectetur adipiscing elit, sed do eiusmod tempor incididunt ut labore et dolore magna aliqua. Ut enim ad minim veniam, quis nostrud exercitation ullamco laboris nisi ut aliquip ex ea commodo consequat. "
        + "Duis aute irure dolor in reprehenderit in voluptate velit esse cillum dolore eu fugiat nulla pariatur. Excepteur sint occaecat cupidatat non proident, sunt in culpa qui officia deserunt mollit anim id est laborum.";

    private IUnitProgression Units => Menus.Player.UnitProgression;

    public void Show(Action<DynamicTooltipDefinition> write)
    {
        BuildCanvas();
        Shape.New<Image>("Ground", "ground", this).Stretch().Sprite = Sprite.White;
        // The button does nothing itself when tapped; it only carries the explanation.
        var sign = Pieces.At(Pieces.Act("", "button.icon", this, () => { }, "info"), Align.LowerCenter, 0, 60, 100, 100);
        // Has to come before the next line, which relies on the Explanation being there.
        sign.Explain(write);
        // Opens the tooltip at once, so the state shows it without a tap.
        sign.Get<Explanation>()!.Show();
    }

    /// <summary>Shows the links of a text with the areas that react to taps, for authors of texts.</summary>
    public void ShowLinks()
    {
        BuildCanvas();
        Shape.New<Image>("Ground", "ground", this).Stretch().Sprite = Sprite.White;
        // The width is limited so that the second, long link breaks across lines, which makes its
        // tappable area more than one rectangle.
        var label = Pieces.At(Pieces.Text("", "body.center", this), Align.MiddleCenter, 0, 0, 900, 300);
        (ClickableTextType Type, string Argument, string Words)[] links =
            [(ClickableTextType.trait_tooltip, "Flying", "short"), (ClickableTextType.tooltip, "UI/Unit_Stat_Description_Range", "so many words that it goes on in the next line")];
        label.Text = $"A link may be {string.Join(" or have ", links.Select(link => ClickableTextLinks.Mark(link.Type, link.Argument, link.Words)))}.";
        var marked = ClickableTextLinks.On(label);
        // The id has the form type:argument, so "trait_tooltip:Flying" finds the words "short". An
        // id that matches no link makes First throw, and of two links with the same id the first
        // would win.
        marked.Instead = id =>
        {
            // The tooltip is shown above or below by chance, as both have to work.
            marked.Arrow = Rng.Range(0, 2) == 0 ? ArrowPosition.Up : ArrowPosition.Down;
            return new DynamicTooltipDefinition().AddTitle(title => title.SetRawText($"Link text: {links.First(link => $"{link.Type}:{link.Argument}" == id).Words} ID: {id}"));
        };
    }

    /// <summary>Shows a tooltip at each tapped place, as it has to stay within the window near the edges.</summary>
    public void ShowWhereTapped()
    {
        BuildCanvas();
        // The ground has to be a raycast target, as it is what receives the taps.
        var ground = Shape.New<Image>("Ground", "ground", this).Stretch();
        (ground.Sprite, ground.RaycastTarget) = (Sprite.White, true);
        // A tooltip is attached to an object and not to a position, so this tiny one is moved to
        // wherever the tap was.
        var source = Pieces.At(Shape.New<RectTransform>("Tooltip Location Source", "", this), Align.MiddleCenter, 0, 0, 2, 2);
        ground.SceneObject.Add<TapReceiver>().OnTap = at =>
        {
            // If the position can't be converted, the source stays where it was, and the tooltip
            // appears at the previous place, or in the middle at first.
            if (RectTransform.ScreenToLocal(at.Position, at.Camera, out var place)) source.LocalPosition = new(place.X, place.Y, 0);
            TooltipManager.ShowTitleDescription(source.SceneObject, ArrowPosition.Up, (title, text) =>
            {
                title.Show("UI/BattlePass_Tooltip_Title");
                text.Show("UI/BattlePass_Tooltip_Info_extraPremium");
            });
        };
    }

    /// <summary>Shows a button for each form of tooltip.</summary>
    public void ShowShapes()
    {
        BuildCanvas();
        Shape.New<Image>("Ground", "ground", this).Stretch().Sprite = Sprite.White;
        var buttons = Pieces.At(Pieces.Stack(this, 16), Align.MiddleCenter, 0, 0, 640, 900);
        // The cast gives access to the methods of the class itself, and throws if the property
        // holds another implementation.
        var tooltips = (TooltipManager)TooltipManager;
        StatData armour = new(UnitStats.ArmorStat, 100), damage = new(UnitStats.DamageStat, 20);
        Add("Title and text", at => tooltips.ShowTitleDescription(at, ArrowPosition.Up, (title, text) => Say(title, text)));
        Add("The same, above", at => tooltips.ShowTitleDescription(at, ArrowPosition.Down, (title, text) => Say(title, text)));
        // This form has no description, so null is passed for the text, and the note gets a short
        // piece.
        Add("A note before the title", at => tooltips.ShowTitle_InfoInTop(at, ArrowPosition.Up, (title, note) => Say(title, null, note)));
        Add("A note before title and text", at => tooltips.ShowTitleDescription_InfoInTop(at, ArrowPosition.Up, (title, text, note) => Say(title, text, note)));
        Add("One more below", at => tooltips.ShowTitleDescriptionText_InfoInTop(at, ArrowPosition.Up, (title, text, below, note) => Say(title, text, note, below)));
        Add("Two titles", at => tooltips.ShowDoubleTitleDescription(at, ArrowPosition.Up, (title1, text1, title2, text2) =>
        {
            Say(title1, text1);
            // The second text is passed as a note, which keeps it below 40 characters, while the
            // first can be nearly as long as Lorem. This shows the two halves with unequal
            // lengths.
            Say(title2, null, text2);
        }));
        Add("A number", at => tooltips.ShowTitleDescriptionStatStat(at, ArrowPosition.Up, armour, null, (title, text) => Say(title, text)));
        Add("Two numbers and a note", at => tooltips.ShowTitleDescriptionInfoStatStat(at, ArrowPosition.Up, armour, damage, (title, text, note) => Say(title, text, note)));
        Add("An enemy", at => tooltips.ShowBattlePreviewPopup_EnemyInfo(at, Units.GetAllUnits()[0], null));
        // Say is not used, as this form offers no callback for its texts.
        Add("A people kept out", at => tooltips.ShowCharacterRestrictionWithDisallowedFaction(at, Units, [Units.GetIdsOfUnlockableFactions()[0]], ArrowPosition.Up));

        void Add(string name, Action<SceneObject> show)
        {
            // The action needs the button that is only returned by the call below, so the variable
            // is declared first. The action reads it when tapped, and by then it is set.
            Button button = null!;
            button = Pieces.Act(name, "button", buttons, () => show(button.SceneObject));
        }

        // Writes a text of random length.
        static void Say(Localize title, Localize? text, params Localize[] notes)
        {
            title.SetRawText(Cut(10, 40));
            // Null stands for a tooltip without a description and is skipped.
            text?.SetRawText(Cut(20, Lorem.Length));
            foreach (var note in notes) note.SetRawText(Cut(10, 40));
        }

        // Cuts from the start, so a length of 11 gives "Lorem ipsum".
        static string Cut(int least, int below) => Lorem[..Rng.Range(least, below)];
    }

    /// <summary>
    /// Passes clicks on its object to a replaceable action, so that the sheet can handle taps on
    /// the ground with a lambda.
    /// </summary>
    private sealed class TapReceiver : Behaviour, IPointerClick
    {
        /// <summary>
        /// Starts as an action that does nothing, so a click before the assignment is harmless.
        /// Assigning replaces the former handler.
        /// </summary>
        public Action<PointerEvent> OnTap = _ => { };

        public void OnPointerClick(PointerEvent e) => OnTap(e);
    }
}
