/*
 * Builds the panel in code and connects its controls to the handlers of the other methods.
 * OnCreated creates everything and assigns the fields, which are null until then. It places the
 * map on top, the two players below it and the buttons at the bottom, and lets BuildSettings fill
 * the page of options. ShowWhatIsMissing later uses the start button and the hint to report
 * whether a battle can begin.
 */
using Engine;
using Engine.Views;
using static KalnClient.Pieces;
using static KalnClient.SandboxLayout;

namespace KalnClient;

public sealed partial class SandboxContainer
{
    /// <summary>
    /// The content is two columns of 506 with a gap of 20, so it is 1032 wide. With a margin of 24
    /// on each side that makes 1080.
    /// </summary>
    private const float Side = 24, Half = 506, Right = Half + 20;

    public UnitGrid HotseatEligibleHeroesContainerPlayer1 = null!, HotseatEligibleHeroesContainerPlayer2 = null!;
    public TextLabel HotseatAmountOfUnitsPlayer1 = null!, HotseatAmountOfUnitsPlayer2 = null!, PickedNamesPlayer1 = null!, PickedNamesPlayer2 = null!, Hint = null!;
    public RawImage HotseatMapPreview = null!;
    public Toggle HotseatPlayer1HumanToggle = null!, HotseatPlayer2HumanToggle = null!, FactionWarToggle = null!, DoubleNpcs = null!, DeactivateActiveAbilitiesOnAIToggle = null!;
    public Dropdown GamemodeDropDown = null!, LevelDropdown = null!, FakeItemStatsSelectionDropdown = null!, SurvivalConfigDropdown = null!, MachineOfWarPlayer1 = null!, MachineOfWarPlayer2 = null!;
    /// <summary>
    /// BuildSettings adds three of these and two enhancement dropdowns. The battle builder loops
    /// over both lists, so more can be added without changing it.
    /// </summary>
    public readonly List<Dropdown> EnvironmentAbilityDropdowns = [];
    public readonly List<SandboxEnhancementDropdown> EnhancementDropdowns = [];
    public InputField MapSearchInputField = null!, EnvironmentAbilityLevelInput = null!, OverrideReinforcementPosition = null!;
    public Button AdvanceOpenButton = null!, AdvanceCloseButton = null!, MapLeftButton = null!, MapRightButton = null!, StartButton = null!;
    public RectTransform Settings = null!, SurvivalSettings = null!, Player1Container = null!, Player2Container = null!, MapContainer = null!;

    /// <summary>The place for the settings of the offered units, which the screen adds.</summary>
    public RectTransform UnitSettings = null!;

    /// <summary>
    /// Reads the fields anew on each use, so it gives real grids only after OnCreated.
    /// </summary>
    private IEnumerable<UnitGrid> Grids => [HotseatEligibleHeroesContainerPlayer1, HotseatEligibleHeroesContainerPlayer2];

    protected override void OnCreated()
    {
        var panel = Shape.New<Image>("Panel", "panel", this).Stretch();
        panel.RaycastTarget = true;
        Text("Sandbox", "title", panel, Align.UpperLeft, Side, -16, 400, 76);
        GamemodeDropDown = SandboxLayout.Dropdown("GameMode", panel, Align.UpperRight, -Side, -22, 420);
        GamemodeDropDown.MostShown = _gameModes.Length;
        GamemodeDropDown.Changed.Add(_ => OnGameModeChanged());

        // The lower row shares the width of 1032: the left button covers 220 to 304, the dropdown
        // 320 to 932 and the right button 948 to 1032. Changing one width means moving its
        // neighbours.
        MapContainer = At(Shape.New<RectTransform>("Map", "", panel), Align.UpperLeft, Side, -104, 1032, 220);
        HotseatMapPreview = At(Shape.New<RawImage>("Preview", "", MapContainer), Align.UpperLeft, 0, 0, 194, 220);
        MapSearchInputField = Input("Search", MapContainer, Align.UpperLeft, 220, -20, 812);
        MapSearchInputField.Placeholder.Text = "Search a board";
        MapSearchInputField.Changed.Add(_ => OnSearchChanged());
        MapLeftButton = Step("left", Align.UpperLeft, 220, OnMapLeft);
        LevelDropdown = SandboxLayout.Dropdown("Board", MapContainer, Align.UpperLeft, 320, -112, 612);
        LevelDropdown.Changed.Add(_ => OnMapChanged());
        MapRightButton = Step("right", Align.UpperRight, 0, OnMapRight);

        // Keeps clear of the map, which ends at 104 + 220 = 324, and of the buttons, which reach
        // up to 20 + 88 = 108. Both distances include 16 of space.
        var players = Shape.New<RectTransform>("Players", "", panel).Stretch(Side, 124, Side, 340);
        (Player1Container, HotseatAmountOfUnitsPlayer1, PickedNamesPlayer1, HotseatPlayer1HumanToggle, MachineOfWarPlayer1, HotseatEligibleHeroesContainerPlayer1) = Player(0, "Player 1", "own", ClearUnits1);
        (Player2Container, HotseatAmountOfUnitsPlayer2, PickedNamesPlayer2, HotseatPlayer2HumanToggle, MachineOfWarPlayer2, HotseatEligibleHeroesContainerPlayer2) = Player(1, "Player 2", "enemy", ClearUnits2);
        // Player 1 begins as a person, so Player1Type is Human until someone turns the toggle off.
        HotseatPlayer1HumanToggle.SetSilently(true);

        // Starts at the same height as the map and covers the players' area too, so only one of
        // the two pages should be active at a time.
        Settings = At(Shape.New<RectTransform>("Settings", "", panel), Align.UpperLeft, Side, -104, 1032, 1690);
        BuildSettings();

        // This button and the next one lie in the same place, so they have to be shown in turn.
        AdvanceOpenButton = SandboxLayout.Button("OPTIONS", "button", panel, Align.LowerLeft, Side, 20, 230, OnAdvanceOpenPressed, 88);
        AdvanceCloseButton = SandboxLayout.Button("UNITS", "button", panel, Align.LowerLeft, Side, 20, 230, OnAdvanceClosePressed, 88);
        StartButton = SandboxLayout.Button("START", "button.primary", panel, Align.LowerRight, -Side, 20, 260, OnStartHotseat, 88);
        // Fits between the buttons, which leave 254 to 796 free at a width of 1080. The middle of
        // that is 525, hence the shift of -15 from 540.
        Hint = Text("", "caption.center", panel, Align.LowerCenter, -15, 20, 500, 88, Align.MiddleCenter);
        Hint.Wrap = true;

        Button Step(string sign, Align corner, float x, Action onTap)
        {
            var button = At(Shape.New<Button>(sign, "button", MapContainer), corner, x, -112, 84, Line);
            Sign(sign, "text", button, Align.MiddleCenter, 0, 0, 48);
            button.Clicked.Add(onTap);
            return button;
        }

        (RectTransform, TextLabel, TextLabel, Toggle, Dropdown, UnitGrid) Player(int index, string name, string color, Action clear)
        {
            // The anchors split the space in halves: index 0 gets the upper one, from 0.5 to 1,
            // and index 1 the lower one, from 0 to 0.5. The offset leaves 8 free at the top.
            var area = Shape.New<RectTransform>(name, "", players);
            (area.AnchorMin, area.AnchorMax) = (new(0, 0.5f - 0.5f * index), new(1, 1 - 0.5f * index));
            (area.OffsetMin, area.OffsetMax) = (new(0, 0), new(0, -8));
            Text(name, "heading", area, Align.UpperLeft, 0, 0, 170, Line).Color = Theme.Color(color + "+25");
            var amount = Text("", "number", area, Align.UpperLeft, 176, 0, 80, Line);
            var human = SandboxLayout.Toggle("A person", area, Align.UpperLeft, 266, 0, 200);
            var machine = SandboxLayout.Dropdown("Machine", area, Align.UpperLeft, 480, 0, 370);
            SandboxLayout.Button("CLEAR", "button", area, Align.UpperRight, 0, 0, 160, clear);
            var names = Text("", "caption", area, Align.UpperLeft, 0, -Line, 1032, 40);
            // Begins below the header line and the names, which take Line + 40, with 6 to spare.
            // The tap handler keeps the index, so each grid changes only its own player's picks.
            var grid = Shape.New<RectTransform>("Units", "", area).Stretch(0, 0, 0, Line + 46).SceneObject.Add<UnitGrid>();
            (grid.OnTapped, grid.Options) = (unit => ToggleUnit(index, unit), new(HideRank: true, ForceShowAsDead: false, ShowAsUnowned: false));
            return (area, amount, names, human, machine, grid);
        }
    }

    private void BuildSettings()
    {
        // The height of the next row, counted downwards and therefore negative. Each block lowers
        // it after placing its controls, so the order of the statements is the order on the
        // screen.
        var y = 0f;
        // The same height is subtracted on the next line. Both must change together, or the rows
        // below would overlap the unit settings.
        UnitSettings = At(Shape.New<RectTransform>("Units", "", Settings), Align.UpperCenter, 0, 0, 1032, 3 * (Line + 10) + 60);
        y -= 3 * (Line + 10) + 60;
        var items = Toggle("Items from the server", 0);
        items.Changed.Add(HandleOnToggleGenerateItemsOnUnits);
        // Items can only be equipped with a server.
        items.Interactable = Globals.Get()?.gameServices is { IsBelieved: false };
        DoubleNpcs = Toggle("Bring enemies twice", Right);
        y -= Line + 10;
        Text("Items as if worn", "body", Settings, Align.UpperLeft, 0, y, 300, Line);
        FakeItemStatsSelectionDropdown = SandboxLayout.Dropdown("FakeItemStats", Settings, Align.UpperLeft, Right, y, Half);
        y -= Line + 30;

        Title("Rules");
        DeactivateActiveAbilitiesOnAIToggle = Toggle("No active abilities for the computer", 0);
        FactionWarToggle = Toggle("Factions call for help", Right);
        y -= Line + 30;

        Title("Environment");
        // Fills two columns: 0 and 1 share a row, and 2 starts the next one on the left. The level
        // then takes the free place beside it.
        for (var i = 0; i < 3; i++) EnvironmentAbilityDropdowns.Add(SandboxLayout.Dropdown($"Environment{i}", Settings, Align.UpperLeft, i % 2 * Right, y - i / 2 * (Line + 10), Half));
        y -= Line + 10;
        Text("Level", "body", Settings, Align.UpperLeft, Right, y, 300, Line);
        EnvironmentAbilityLevelInput = Input("EnvironmentLevel", Settings, Align.UpperRight, 0, y, 130);
        y -= Line + 30;

        Title("Enhancements of player 1");
        for (var i = 0; i < 2; i++)
        {
            // Each block is 2 * Line + 12 high and the next starts 2 * Line + 24 lower, which
            // leaves 12 between them.
            EnhancementDropdowns.Add(At(Shape.New<RectTransform>($"Enhancement{i}", "", Settings), Align.UpperCenter, 0, y, 1032, 2 * Line + 12).SceneObject.Add<SandboxEnhancementDropdown>());
            y -= 2 * Line + 24;
        }
        y -= 10;

        // Has a container of its own, so it can be hidden as a whole, and its controls count from
        // the container's top instead of y. As the last block it leaves no hole when hidden.
        SurvivalSettings = At(Shape.New<RectTransform>("Survival", "", Settings), Align.UpperCenter, 0, y, 1032, Line + 60);
        Text("Survival", "heading", SurvivalSettings, Align.UpperLeft, 0, 0, 800, 50).Color = Theme.Color("muted");
        SurvivalConfigDropdown = SandboxLayout.Dropdown("Waves", SurvivalSettings, Align.UpperLeft, 0, -60, Half);
        OverrideReinforcementPosition = Input("Reinforcements", SurvivalSettings, Align.UpperLeft, Right, -60, Half);
        // Shows the form that the survival builder reads, for example "3,4;5,6" for two places.
        OverrideReinforcementPosition.Placeholder.Text = "Places: column,row;…";

        // Uses the current y without moving it, so two toggles can stand side by side in one row.
        Toggle Toggle(string text, float x) => SandboxLayout.Toggle(text, Settings, Align.UpperLeft, x, y, Half);

        void Title(string text)
        {
            Text(text, "heading", Settings, Align.UpperLeft, 0, y, 800, 50).Color = Theme.Color("muted");
            // Makes room for the title's 50 and a gap of 10, so callers place their controls at y
            // directly.
            y -= 60;
        }
    }

    /// <summary>Shows the missing choice, or a hint about the battle if it can start.</summary>
    private void ShowWhatIsMissing()
    {
        // Uses the same check as GetSandboxBattleConfig, so the button and the builder agree on
        // what is missing. A missing choice comes first in the hint, then a warning about too many
        // units, which does not block the start, and last a line about the mode. Call this again
        // whenever a choice changes.
        var missing = GetWhatIsMissing();
        StartButton.Interactable = missing == null;
        (Hint.Text, Hint.Color) = (missing ?? (Player1Units.Count > HotseatMaxUnitsPerPlayer || NeedsSecondPlayer && Player2Units.Count > HotseatMaxUnitsPerPlayer ? "Whoever finds no place on the board does not fight." : GetSelectedGameMode() switch
        {
            ({ } mode, _) => mode switch
            {
                KalnBattle.GameMode.Survival => "Waves follow each other until nobody is left.",
                KalnBattle.GameMode.GuildBoss => "Five rounds against the boss.",
                KalnBattle.GameMode.TreasureBeach => "As many rounds as there are waves of enemies.",
                _ => "Whoever has nobody left has lost.",
            },
            _ => "People win with five points, the computer by defeating everybody.",
        }), Theme.Color(missing == null ? "muted" : "gold"));
    }
}
