/*
 * Plays battles and opens sheets of the gallery, turns what can be read, seen, heard and marked
 * into lines, and compares these with the entries of three text files. A test gives each step a
 * name and hands it to FindFault with the lines of that step; a null means no fault, and the rest
 * is gathered so that one run reports the faults of many steps together. Most steps are compared
 * with a state taken before them, so a tap that is added or moved also changes the lines of later
 * ones. PlayedBattle carries out the words of a play.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What a player reads during battles and at their end.</summary>
[Trait("Seconds", "30")]
public sealed class BattleDiaryTests
{
    /// <summary>
    /// Three files are kept apart by what they hold: words that can be read, movements over time,
    /// and colours. The same name of a step may be looked up in more than one of them, so renaming
    /// a step means renaming its entries in each.
    /// </summary>
    private static readonly Diary _diary = new("client", "battleview", "hud", "BattleDiary.txt"), _films = new("client", "battleview", "hud", "BattleFilm.txt"), _colours = new("client", "battleview", "hud", "BattleColours.txt");

    /// <summary>What is tapped and done, in the words of <see cref="PlayedBattle"/>.</summary>
    private static readonly Dictionary<string, string[]> _plays = new()
    {
        ["play"] =
        [
            "press DangerZone", "enemy 2", "3/5", "press DangerZone",
            // From another tile.
            "sarmaVessant", "2/4", "enemy 1", "enemy 1",
            "sarmaAlmoric", "enemy 1", "hold enemy 2", "5/4", "5/4", "enemy 1",
            "sarmaApothecary", "press ButtonAbility_CombatRestoratives", "sarmaAlmoric", "sarmaAlmoric",
            "belvoraPellion", "press ButtonAbility_PlasmaGrenade", "enemy 2", "enemy 2",
            "draw skorrWarden > 3/5", "draw skorrWarden > enemy 2", "skorrWarden", "press EndTurnButton", "3/8", "press EndTurnButton", "press EndTurnButton",
            // An enemy stands beside one who shoots.
            "sarmaVessant", "enemy 2", "sarmaVessant", "sarmaVessant", "press ButtonAbility_HellfireShells", "belvoraPellion", "3/4", "3/4", "enemy 1", "sarmaAlmoric", "enemy 2", "enemy 2",
        ],
        ["move"] = ["enemy 1", "sarmaVessant", "2/4", "2/4", "sarmaAlmoric", "5/4", "5/4", "skorrWarden", "3/5", "3/5", "enemy 1", "press EndTurnButton", "press EndTurnButton"],
        // Where nobody can go or strike, and what is not theirs to move.
        ["drag"] =
        [
            "draw sarmaVessant > sarmaAlmoric", "draw sarmaVessant > enemy 2", "draw sarmaVessant > 4/8", "draw sarmaVessant > sarmaVessant", "draw enemy 1 > 3/5", "belvoraPellion",
            "press ButtonAbility_PlasmaGrenade", "draw belvoraPellion > sarmaVessant", "draw belvoraPellion > 2/0", "draw belvoraPellion > 0/4", "hold sarmaAlmoric", "draw sarmaAlmoric > enemy 1", "draw sarmaAlmoric > 2/4",
            "sarmaApothecary", "press ButtonAbility_CombatRestoratives", "enemy 1", "draw sarmaApothecary > 1/4", "draw skorrWarden > 5/4", "draw skorrWarden > 5/5", "press EndTurnButton", "press EndTurnButton",
        ],
        ["last enemy"] = ["sarmaAlmoric", "enemy 1", "sarmaVessant"],
        // Whoever has gone can still strike, and whoever has done both can only be looked at.
        ["moved"] =
        [
            "sarmaAlmoric", "3/5", "3/5", "sarmaAlmoric", "5/5", "sarmaAlmoric", "enemy 2", "press ButtonAbility_MightOfHeroes", "enemy 1", "sarmaVessant", "sarmaAlmoric", "sarmaAlmoric", "enemy 1", "enemy 1",
            "sarmaAlmoric", "enemy 1", "2/4", "sarmaAlmoric", "sarmaApothecary", "sarmaApothecary",
        ],
        ["second thoughts"] =
        [
            "sarmaVessant", "2/4", "enemy 2", "enemy 1", "5/4", "enemy 1", "press ButtonAbility_HellfireShells", "enemy 1", "3/5", "press ButtonAbility_HellfireShells", "sarmaVessant", "belvoraPellion", "enemy 1", "sarmaApothecary",
            "press ButtonAbility_CombatRestoratives", "press ButtonAbility_CombatRestoratives", "sarmaAlmoric", "1/4", "sarmaAlmoric", "enemy 2", "sarmaAlmoric", "enemy 1", "2/4", "enemy 1", "belvoraPellion",
        ],
        // What is aimed at the ground.
        ["ground"] =
        [
            "vuoYsmere", "press ButtonAbility_SplitInTwo", "enemy 1", "5/4", "3/5", "3/5", "sylvaBrannoch", "press ButtonAbility_TreeAncient", "vuoYsmere", "2/4", "enemy 1", "2/4", "kelvaUmbren", "press ButtonAbility_TargetingProtocols",
            "enemy 1", "press ButtonAbility_TargetingProtocols", "kelvaUmbren", "press EndTurnButton", "press EndTurnButton",
        ],
        // A charge ends far from where it began, and enemies may reach that place.
        ["charge"] = ["press DangerZone", "crevaSorrel", "press ButtonAbility_TournamentCharge", "3/3", "3/3"],
        // What is used by its sign, and a blow after which somebody can still go.
        ["oneself"] =
        [
            "kelvaKesterin", "press ButtonAbility_FlameShield", "2/4", "press ButtonAbility_FlameShield", "kelvaKesterin", "vuoAdelis", "press ButtonAbility_FireAndReposition", "enemy 1", "enemy 1", "vuoAdelis", "enemy 1", "vuoAdelis", "3/4",
            "3/4", "vuoAdelis", "aurvaOlwyn", "press ButtonAbility_MassHeal", "3/5", "press ButtonAbility_MassHeal", "sylvaWynna", "press ButtonAbility_Rejuvenation", "aurvaOlwyn", "aurvaOlwyn", "press EndTurnButton", "press EndTurnButton",
        ],
        ["quick victory"] = ["press Chip", "press EndTurnButton", "press EndTurnButton", "press EndTurnButton", "press EndTurnButton", "press EndTurnButton", "press EndTurnButton"],
        // Somebody waits among the cards. Whoever is chosen goes to a free place, to one that is taken, and back.
        ["deployment"] =
        [
            "enemy 1", "enemy 1", "card vethruCorruskar", "place 1", "place 2", "key Escape", "key Escape", "place 2", "place 3", "draw place 1 > place 2", "card sarmaAlmoric", "card sarmaAlmoric", "press PlayerPower", "press EnemyPower",
            "press Difficulty", "press RemoveAll", "press StartBattle", "card sarmaVessant", "place 1", "card belvoraPellion", "place 2", "card sarmaAlmoric", "place 2", "press Pause", "press UI/PauseMenu_Continue",
            // The first card is that of a hero on the board, whom enter takes up and back to the cards. The fourth waits.
            "key Tab", "key Enter", "key Enter", "key Enter", "key Left", "key Enter", "key Right", "key Right", "key Right", "key Enter", "key Enter", "key Enter", "press StartBattle", "press StartBattle", "sarmaVessant",
        ],
        // Nothing of it happens on the board.
        ["buttons"] =
        [
            "press Pause", "press UI/PauseMenu_Surrender", "press UI/PauseMenu_Retry", "press UI/PauseMenu_Continue", "key Escape", "key Escape", "sarmaVessant",
            "key Escape", "press EndTurnButton", "sarmaVessant",
        ],
        ["wide"] =
        [
            "press DangerZone", "sarmaVessant", "press ButtonAbility_HellfireShells", "enemy 1", "enemy 2", "5/4", "sarmaAlmoric", "enemy 1", "enemy 1", "press Pause", "press UI/PauseMenu_Continue", "press EndTurnButton",
            "press EndTurnButton", "skorrWarden",
        ],
        ["ability"] = ["sarmaVessant", "belvoraPellion", "press ButtonAbility_PlasmaGrenade", "enemy 1", "enemy 1", "press EndTurnButton"],
        // Nobody touches anything.
        ["keys"] =
        [
            "key Tab", "key Tab", "key Right", "key Up", "key Left", "key Enter", "key D2", "key Up", "key Up", "key Down", "key Enter", "key Tab", "key Up", "key Up", "key Enter", "key Escape", "key Enter", "key Enter", "key Enter", "key Enter", "late Enter", "late T",
            "key LeftShift+Tab", "key LeftShift+Tab", "key Tab",
            // An ability leads to targets only, and is used from the tile that was chosen before.
            "key D2", "key Up", "key Escape", "key Tab", "key Tab", "key Left", "key D2", "key Right",
        ],
        // From the tile on which the mark was last.
        ["keys on a tile"] = ["key Tab", "key Left", "key Up", "key Right", "key Right", "key Right", "key Up"],
        // E finds whom the chosen ability reaches, and others who are too far away. Enter uses what needs no target, and ends no turn while one is sought.
        ["keys for abilities"] =
        [
            "key E", "key Enter", "key Tab", "key E", "key D2", "key E", "key Enter", "key Tab", "key D2", "key Enter", "key E", "key D1", "key Enter",
        ],
        // Enter does what the ring means, uses up no ability, passes a warning, comes to each hero, and ends no turn before its question could be read.
        ["move by keys"] = ["key Enter", "key Enter", "key Enter", "key Enter", "key Enter", "key Enter", "key Enter", "key Enter"],
        ["ability by keys"] = ["key Enter", "key Enter", "key Enter", "key Enter", "key E", "key Enter", "key Enter"],
        // Enter alone ends no turn while somebody can act.
        ["end by keys"] = [.. Enumerable.Repeat("late Enter", 8), "late T"],
        ["storm by keys"] = ["key Enter", "key Enter", "key Enter", "key Enter", "late Enter", "late T"],
        // An enemy is looked at while an ability for friends is chosen.
        ["friends by keys"] = ["key Tab", "key Tab", "key D2", "key E", "key Enter", "key Enter"],
        // What a mouse is told where it rests, which changes nothing.
        ["mouse"] = ["rest sarmaVessant", "rest enemy 1", "rest 3/5", "sarmaAlmoric", "rest enemy 2", "rest belvoraPellion", "rest 5/4", "press ButtonAbility_MightOfHeroes", "rest enemy 1", "rest sarmaVessant", "sarmaVessant", "rest enemy 1"],
        // Whoever takes his heroes back at once has lost nothing, however long he has thought about it in a pause.
        ["computer"] = ["press Pause", "press eye", "press UI/PauseMenu_Continue", "tap AutoPlayOff", "tap Pause", "late LeftShift", "late LeftShift", "tap UI/PauseMenu_Continue", "tap AutoPlayOn", "sarmaVessant"],
        // The lesson gives way to the computer, and goes on with whoever comes back.
        ["move by computer"] = ["tap AutoPlayOff", "tap AutoPlayOn", "sarmaAlmoric"],
        // The enemies' turn is looked at.
        ["other turn"] = ["press EndTurnButton", "tap EndTurnButton", "tap Pause", "press UI/PauseMenu_Continue", "tap EndTurnButton", "tap EndTurnButton", "sarmaVessant", "press EndTurnButton", "tap EndTurnButton", "enemy 1", "draw 5/4 > 3/3"],
        // Somebody takes blows for others, and somebody stands up again.
        ["guarded"] = ["sarmaVessant", "enemy 1", "press EndTurnButton", "press EndTurnButton", "sarmaVessant", "sarmaAlmoric", "enemy 3"],
        // Machines of war stand beside the board, and both sides may have one.
        ["machines"] =
        [
            "other machine", "other machine", "own machine", "other machine", "sarmaVessant", "other machine", "own machine", "press ButtonAbility_DaemonicOrdnance", "other machine", "own machine", "press ButtonAbility_DaemonicOrdnance", "enemy 1", "enemy 1", "own machine",
            "press EndTurnButton", "press EndTurnButton", "other machine", "own machine", "key D1", "key Up", "key Left", "key Enter",
        ],
        ["last shot"] =
        [
            "own machine", "press ButtonAbility_DaemonicOrdnance", "enemy 1", "enemy 1", "press EndTurnButton", "press EndTurnButton", "own machine", "press ButtonAbility_DaemonicOrdnance",
            "press ButtonAbility_DaemonicOrdnance", "press AutoPlayOff", "late LeftShift",
        ],
        // Whatever somebody taps who is in no hurry to win.
        ["wandering"] =
        [
            "grukksZibb", "draw sylvaFenrath > 1/3", "crevaTorquil", "vessiDrostan", "enemy 3", "press ButtonAbility_WebSpray", "press ButtonAbility_WebSpray", "draw sylvaFenrath > 5/3", "enemy 1", "3/4",
            "3/4", "press EndTurnButton", "press EndTurnButton", "vuoAdelis", "vuoAdelis", "vuoAdelis", "enemy 1", "press ButtonAbility_FireAndReposition", "enemy 2", "press ButtonAbility_FireAndReposition",
            "press ButtonAbility_FireAndReposition", "press ButtonAbility_FireAndReposition", "enemy 2", "vuoAdelis", "enemy 2", "draw sylvaFenrath > 0/5", "press ButtonAbility_NaturesStrike",
            "press ButtonAbility_NaturesStrike", "draw vessiDrostan > enemy 3", "draw vuoAdelis > 0/4", "vessiDrostan", "2/3", "2/3", "grukksZibb", "press EndTurnButton", "press EndTurnButton", "grukksZibb",
            "draw vuoAdelis > 0/5", "sylvaFenrath", "press ButtonAbility_RopeHook", "press ButtonAbility_RopeHook", "enemy 2", "enemy 2", "press EndTurnButton", "press EndTurnButton", "sylvaFenrath",
            "press EndTurnButton", "press EndTurnButton", "sylvaFenrath", "draw sylvaFenrath > enemy 3",
        ],
        ["roaming"] =
        [
            "azvarMarrowin", "azvarMarrowin", "3/3", "rest enemy 1", "press EndTurnButton", "press EndTurnButton", "azvarMarrowin", "azvarMarrowin", "azvarMarrowin", "enemy 1", "press EndTurnButton",
            "press EndTurnButton", "gorruMiravel", "press ButtonAbility_Meteorite", "press ButtonAbility_Meteorite", "press ButtonAbility_RoyalFanfare", "press ButtonAbility_RoyalFanfare",
            "press ButtonAbility_RoyalFanfare", "draw azvarMarrowin > enemy 1", "press EndTurnButton", "press EndTurnButton", "umbraCorvane", "press EndTurnButton", "press EndTurnButton", "umbraCorvane",
            "enemy 3", "draw gorruMiravel > 1/5", "enemy 1", "enemy 1", "enemy 1", "enemy 3", "draw azvarMarrowin > enemy 1", "umbraCorvane", "umbraCorvane", "press EndTurnButton", "press EndTurnButton",
            "umbraCorvane", "press EndTurnButton", "press EndTurnButton", "gorruMiravel", "press ButtonAbility_Meteorite", "press ButtonAbility_Meteorite", "press ButtonAbility_Meteorite",
            "press ButtonAbility_Meteorite", "enemy 3", "key Escape", "hrossNoriven", "press ButtonAbility_RainOfIce", "enemy 1", "press EndTurnButton", "press EndTurnButton", "umbraCorvane", "umbraCorvane",
            "umbraCorvane", "press ButtonAbility_Shamblors",
        ],
        ["straying"] =
        [
            "sarmaApothecary", "gorruRhovan", "press ButtonAbility_ThunderousAssault", "enemy 2", "press EndTurnButton", "press EndTurnButton", "kelvaBrindle", "kelvaBrindle", "4/2", "4/2", "4/2",
            "press EndTurnButton", "press EndTurnButton", "vuoYorrick", "5/5", "5/3", "enemy 1", "enemy 2", "enemy 2", "enemy 1", "5/6", "draw vuoYorrick > 6/4", "press ButtonAbility_FrostSpikes",
            "press ButtonAbility_FrostSpikes", "press ButtonAbility_FrostSpikes", "6/4", "6/4", "gorruRhovan", "enemy 1", "draw sarmaApothecary > 3/5", "press ButtonAbility_CombatRestoratives",
            "press ButtonAbility_CombatRestoratives", "draw vuoYorrick > enemy 3", "crevaSorrel", "crevaSorrel", "enemy 2", "gorruRhovan", "kelvaBrindle", "rest enemy 2", "kelvaBrindle",
            "draw kelvaBrindle > 1/5", "draw vuoYorrick > enemy 3", "gorruRhovan", "gorruRhovan", "gorruRhovan", "gorruRhovan", "gorruRhovan", "enemy 3", "draw gorruRhovan > enemy 2", "enemy 3", "enemy 3",
            "vuoYorrick", "draw crevaSorrel > enemy 2", "crevaSorrel", "press EndTurnButton",
        ],
    };

    /// <summary>Whom lessons of a battle are about. Whoever is taught looks at somebody else first.</summary>
    private static readonly Dictionary<string, string> _lessons = new() { ["bombs"] = "grukksNpc3Bomber", ["mines"] = "vharrNpc3SporeMine", ["storm"] = "skorrC1Stormcaller", ["terrain"] = "skorrNpc1TutWarrior" };

    /// <summary>
    /// Taps for the lessons that have no play of their own: bombs, mines, storm and terrain. Meet
    /// puts the enemy of the lesson first, so enemy 2 is the other one who is looked at before, and
    /// enemy 1 comes last, after the turns.
    /// </summary>
    private static readonly string[] _taught = ["sarmaVessant", "enemy 2", "sarmaVessant", "press EndTurnButton", "press EndTurnButton", "enemy 1"];

    /// <summary>Heroes whose abilities are aimed in different ways: at friends, at those who are to be moved, at places for somebody else, and at the ground.</summary>
    private static readonly Dictionary<string, string[]> _lineups = new()
    {
        ["friends"] = ["aurvaOlwyn", "sarmaTalvecorSgt", "sylvaWynna", "crevaSorrel", "hrossQuenna"],
        ["pulls"] = ["sylvaFenrath", "vessiDrostan", "vuoAdelis", "grukksZibb", "crevaTorquil"],
        ["summons"] = ["umbraCorvane", "vessiPascoe", "sylvaBrannoch", "vuoYsmere", "kelvaUmbren"],
        ["oneself"] = ["kelvaKesterin", "vuoAdelis", "aurvaOlwyn", "sylvaWynna", "hrossNoriven"],
        ["storms"] = ["hrossNoriven", "azvarMarrowin", "kelvaKesterin", "skorrFulgurax", "gorruMiravel"],
    };

    /// <summary>Sheets of the gallery that need no battle.</summary>
    [Theory, InlineData("groundpanel"), InlineData("abilitypanel"), InlineData("battlewords"), InlineData("modes"), InlineData("end"), InlineData("modeends"), InlineData("modeends", "Lost"),
     InlineData("bars"), InlineData("livematch"), InlineData("loading")]
    public void EachSheetSaysWhatItsLineSays(string page, string control = "")
    {
        List<string> faults = [];
        var shown = GalleryTests.New(page, control);
        // The first sheet has to be open before the page can say how many there are, hence the
        // count of 1 to begin with.
        for (var (i, count) = (0, 1); i < count; i++)
        {
            using Diary.StillClock clock = new();
            using World world = new(new(540, 960));
            // The seed and the language are set before the sheet opens, since it may draw numbers
            // and look up words while it is built. Together with the still clock this lets the
            // same sheet give the same lines in each run.
            KalnCore.Seeds.Repeat(1);
            Terms.Start(Diary.Language);
            // The body is stretched between the margins that the gallery itself uses, so texts get
            // the width and the breaks they have there.
            GallerySheet sheet = new(i, Shape.New<RectTransform>("Body", "", Pieces.Layer("Gallery canvas")).Stretch(24, Gallery.Below, 24, Gallery.Above));
            shown.Open(sheet);
            count = sheet.Count;
            // The film is watched first, which lets 1.5 seconds pass, and the words and colours
            // below are read from what stands there afterwards. Without a control the name would
            // hold two spaces, which the replacement makes one, as in bars 1 beside modeends Lost
            // 1.
            var (film, name) = (new Film().Watch(world, 1.5f).Tell(), $"{page} {control} {i + 1}".Replace("  ", " "));
            // The parts are sorted by ordinal comparison, so colours do not depend on the order in
            // which they are found or on the culture of the machine. OfType drops the nulls of the
            // lines that match.
            faults.AddRange(new[] { _diary.FindFault(name, Diary.Read()), _films.FindFault(name, film), _colours.FindFault(name, Diary.LookAtColours().Select(it => it.Entry).Order(StringComparer.Ordinal)) }.OfType<string>());
        }
        // Faults are reported together at the end, so one run is enough to see what a change has
        // done to the other sheets.
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Each hero in turn is chosen, then each of its abilities, and somebody or something is tapped once, which only shows what would come of it.</summary>
    [Theory, InlineData("battle", 2), InlineData("friends", 4), InlineData("pulls", 7), InlineData("summons", 11), InlineData("storms", 15)]
    public void EachTapInABattleShowsWhatItsLineSays(string name, int board)
    {
        // The name battle has no lineup and takes the usual heroes, for whom Begin chooses the
        // board itself. The number given with the test is used for the lineups.
        using var battle = _lineups.TryGetValue(name, out var heroes) ? Begin(heroes, board) : Begin();
        if (heroes != null)
            battle.Afflict((heroes[1], EffectType.Stunned), (heroes[2], EffectType.Pinned), ("3/6", EffectType.Fire), ("2/4", EffectType.Fire), ("enemy 2", EffectType.Stunned), ("2/3", EffectType.Contaminated));
        // The state before the first tap is the measure for the whole test, unlike in the plays,
        // where each step is compared with the one before.
        List<string> faults = [], start = Look(), said = [];
        Check("start", start);
        // Inactive ones are searched too, because nobody has been chosen yet and the signs may not
        // be showing.
        var hud = SceneObject.FindAll<KalnAbilitySelectionHud>(true).Single();
        // For each hero the round with index 0 is the hero alone, so it runs even if he has no
        // signs. From 1 on the sign with that index is pressed, which leaves out the one at index
        // 0. The number of signs is read again in each round, as it belongs to whoever is chosen
        // at that moment.
        foreach (var hero in battle.Units.Where(it => it.IsFriend))
            for (var i = 0; i == 0 || i < hud.Buttons.Count; i++)
            {
                Touch(hero.Position);
                // Whoever was chosen before the tap is not any more.
                if (!hud.ActiveAndEnabled) Touch(hero.Position);
                // Whoever can do nothing now has no sign to press.
                if (i > 0 && i >= hud.Buttons.Count) break;
                // The hero was touched again just before, so the ability is chosen from the same
                // state in each round and not on top of the ability before it.
                if (i > 0) Press(hud.Buttons[i]);
                // The name of the sign goes into the name of the step, so lines are found by hero
                // and ability instead of by a number that moves when abilities are reordered.
                var chosen = i > 0 ? $"{hero.UnitId}, {hud.Buttons[i].SceneObject.Name}" : hero.UnitId;
                Tell(chosen);
                // Enemies are numbered by their order in the list of units, starting from 1, as in
                // the words enemy 1 and enemy 2 of the plays.
                foreach (var (place, enemy) in battle.Units.Where(it => !it.IsFriend).Index())
                {
                    Touch(enemy.Position);
                    Tell($"{chosen}, at enemy {place + 1}");
                }
                // The nearest tile without a unit is tapped, which gives a place that fits
                // wherever the hero stands on the board. Of tiles at the same distance the first
                // one found is taken, so their order matters.
                Touch(battle.View.GameViews.GetAllTiles().Where(tile => !tile.HasUnitId()).MinBy(tile => Vector3.Distance(tile.Position, hero.Position))!.Position);
                Tell($"{chosen}, to a tile");
            }
        // These come last because they change more than a choice: ending the turn or pausing would
        // alter what the taps on heroes show. A button that is not there or not active is passed
        // over.
        foreach (var part in (string[])["DangerZone", "Speed", "EndTurnButton", "Pause"])
        {
            if (SceneObject.FindAll<Button>().FirstOrDefault(it => it.SceneObject.Name == part && it.ActiveAndEnabled) is not { } button) continue;
            Press(button);
            Tell(part);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        void Tell(string what)
        {
            // The state is read once and used for both directions of the comparison. What is there
            // now but was not at the start is written as it is, and what was there at the start
            // but is gone gets the word no before it. A panel that closes therefore leaves a line,
            // too.
            var now = Look();
            // What has been said of the last tap goes by itself.
            Check(what, [.. Diary.Except(now, start.Concat(said)), .. Diary.Except(start, now).Select(it => $"no {it}"), .. battle.Marks()]);
        }

        void Check(string what, List<string> entries)
        {
            // The name of the test stands before the step, since different lineups tap the same
            // buttons at the end.
            if (_diary.FindFault($"{name}: {what}", entries) is { } fault) faults.Add(fault);
        }

        void Press(Component button)
        {
            // The flyouts must be noted before the press. Afterwards an old one that is still
            // fading could not be told from one that the press has called up, and it would be
            // taken for an answer to it.
            said = Flyouts();
            battle.Press(button);
        }

        void Touch(Vector3 place)
        {
            // As with a press, the messages that are still up belong to the tap before and have to
            // be known before this one.
            said = Flyouts();
            battle.Touch(place);
        }

        // An entry counts as a flyout if its part lies anywhere below a PoolableFlyout, so words
        // in nested parts are found as well.
        static List<string> Flyouts() => [.. Diary.Look().Where(it => it.Part.GetInParents<PoolableFlyout>() != null).Select(it => it.Entry)];
    }

    /// <summary>A few turns, tap by tap: what rises over the board, what becomes of everybody, what can be read that could not before, what is marked, and what is heard. Some go along with a lesson.</summary>
    [Theory, InlineData("play"), InlineData("move"), InlineData("ability"), InlineData("drag"), InlineData("last enemy"), InlineData("deployment"), InlineData("buttons"), InlineData("wide"),
     InlineData("keys"), InlineData("keys on a tile"), InlineData("keys for abilities"), InlineData("wandering"), InlineData("roaming"), InlineData("straying"), InlineData("mouse"), InlineData("computer"), InlineData("other turn"), InlineData("machines"), InlineData("last shot"), InlineData("guarded"), InlineData("moved"), InlineData("second thoughts"), InlineData("ground"), InlineData("charge"), InlineData("oneself"), InlineData("quick victory"), InlineData("bombs"), InlineData("mines"), InlineData("storm"), InlineData("terrain"),
     InlineData("move by keys"), InlineData("move by computer"), InlineData("ability by keys"), InlineData("end by keys"), InlineData("storm by keys"), InlineData("friends by keys")]
    public void ABattleIsPlayedAsItsLinesSay(string play)
    {
        // What stands before the word by is the lesson, and what follows tells who plays it: move
        // by keys and move by computer both teach move. A name without it stays whole, so keys is
        // not cut.
        var lesson = play.Split(" by ")[0];
        // Names with a battle of their own are tried first, then the lessons, and what remains is
        // played with the usual heroes. The order matters for friends by keys, which would
        // otherwise fall through to the usual battle, and end by keys does so because end is no
        // lesson.
        using var battle = play switch
        {
            "last enemy" => new(["sarmaVessant:20", "sarmaAlmoric:20"], ["skorrNpc1TutWarrior:5"], [[(3, 3), (4, 3)], [(3, 6)]]),
            "friends by keys" => new(["sarmaVessant:20", "sarmaAlmoric:20"], ["vethruCorruskar:20"], [[(3, 0), (3, 4)], [(3, 5)]]),
            "deployment" => new(10, "sarmaVessant:20", "sarmaAlmoric:18", "belvoraPellion:16", "skorrWarden:14", "sarmaApothecary:12", "vethruCorruskar:10"),
            "keys for abilities" => new(["umbraZephine:20", "sarmaAlmoric:20", "sarmaVessant:20"], ["skorrNpc1TutWarrior:20", "skorrNpc1TutWarrior:20", "skorrNpc1TutWarrior:20"], [[(3, 2), (4, 2), (2, 2)], [(3, 4), (4, 5), (3, 8)]]),
            "ground" => Begin(_lineups["summons"], 2),
            "oneself" => Begin(_lineups[play], 2),
            "charge" => new(["crevaSorrel:20"], ["skorrNpc1TutWarrior:20", "skorrNpc1TutWarrior:20"], [[(3, 2)], [(3, 6), (4, 7)]], it => it.Units.Find(unit => unit.Id.StartsWith("crevaSorrel", StringComparison.Ordinal))!.RemainingHealth = 9),
            "machines" or "last shot" => MeetMachines(shots: play == "machines" ? 5 : 1),
            "guarded" => new(["sarmaVessant:20", "sarmaAlmoric:20"], ["aurvaNpc6Steward:1", "belvoraNpc4Warden:1", "umbraNpc2Knight:1"], [[(3, 3), (4, 3)], [(2, 5), (4, 6), (4, 5)]],
                it => it.Units.Find(unit => unit.Id.StartsWith("umbraNpc2Knight", StringComparison.Ordinal))!.RemainingHealth = 40),
            "wandering" => Wander(["sylvaFenrath", "vessiDrostan", "vuoAdelis", "grukksZibb", "crevaTorquil"], ["skorrNpc6Marksman:5", "grukksNpc3Bomber:5", "vethruCorruskar:20"], 7),
            "roaming" => Wander(["umbraCorvane", "azvarMarrowin", "hrossNoriven", "aurvaVessaly", "gorruMiravel"], ["vharrNpc3SporeMine:5", "skorrC1Stormcaller:5", "sarmaAlmoric:20"], 11),
            "straying" => Wander(["sarmaApothecary", "gorruRhovan", "vuoYorrick", "kelvaBrindle", "crevaSorrel"], ["skorrNpc1TutWarrior:5", "skorrNpc6Marksman:5", "hrossThessaly:20"], 4),
            "quick victory" => new(["sarmaVessant:20"], ["skorrNpc1TutWarrior:5"], [[(3, 1)], [(3, 8)]], lightningVictory: new CampaignEventLightningVictory(2)),
            _ when _lessons.TryGetValue(lesson, out var enemy) => Meet(enemy),
            _ => Begin(window: play == "wide" ? new(1280, 720) : null),
        };
        // The lesson starts before the first look at the board, so changes it makes there at once
        // are not put down to the first tap.
        if (lesson is "move" or "ability" || _lessons.ContainsKey(lesson)) battle.Teach(lesson);
        // The board is compared from the start in each play. Words begin with an empty list except
        // in play, so elsewhere the first step holds everything that can be read; colours begin
        // empty, and their first step lists them all.
        List<string> faults = [], board = [.. battle.Board()], read = play == "play" ? Look() : [], seen = [];
        foreach (var (i, words) in (_plays.GetValueOrDefault(play) ?? _taught).Index())
        {
            // Each step has a film of its own, begun before the words are carried out. The
            // callback for frames has to be set anew with it, or the frames of this step would go
            // to the film of the one before.
            var film = BattleFilm.Begin(battle.View);
            battle.Frame = film.Look;
            var said = battle.Do(words).Select(it => $"\"{it}\"");
            // Both are read after the words were carried out and kept as lists, since they serve
            // twice: for the difference now and as the measure for the next step.
            List<string> boardNow = [.. battle.Board()], readNow = Look();
            // The number keeps apart steps with the same words, as enemy 1 tapped twice in a row.
            // Two digits let the names sort in the order of play: 02 comes before 10.
            var name = $"{play} {i + 1:00}: {words}";
            // Differences go one way here: what is new is told, and what has vanished from the
            // board or the words is not. Marks are the exception, as they are listed in full at
            // each step.
            faults.AddRange(new[]
            {
                _diary.FindFault(name, [.. said, .. Diary.Except(boardNow, board), .. Diary.Except(readNow, read), .. battle.Marks(), .. battle.Hear().Select(it => $"heard {it}")]), _films.FindFault(name, film.Tell()),
            }.OfType<string>());
            (board, read) = (boardNow, readNow);
            // Colours are compared in four plays only. The others go on to the next step here, and
            // their list of colours stays empty.
            if (play is not ("play" or "oneself" or "deployment" or "machines")) continue;
            List<string> seenNow = [.. Diary.LookAtColours().Select(it => it.Entry).Order(StringComparer.Ordinal)];
            // Just the colours that were not there after the step before are compared, which keeps
            // a line short when one sign changes.
            if (_colours.FindFault(name, Diary.Except(seenNow, seen)) is { } fault) faults.Add(fault);
            seen = seenNow;
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Where something speaks against it, one more tap does it.</summary>
    [Theory, InlineData("enemy 2", false), InlineData("enemy 1", true)]
    public void AMachineDrawnOntoItsTargetShootsWhenTheFingerLifts(string target, bool isDoubted)
    {
        // Both sides start with five shots, so the amount left tells whether the machine has fired
        // without looking at what the shot did.
        using var battle = MeetMachines(shots: 5);
        foreach (var words in (string[])["own machine", "press ButtonAbility_DaemonicOrdnance", $"draw own machine > {target}"]) battle.Do(words);
        // The draw at enemy 2 has fired and leaves 4. At enemy 1 it has only chosen the target,
        // and 5 are left until it is confirmed.
        Assert.Equal(isDoubted ? 5 : 4, battle.View.Query.GetHumanPlayerAmmoFromMachine());
        if (isDoubted)
        {
            // Whoever only moves the view shoots at nobody else.
            battle.Do($"draw {target} > 5/7");
            Assert.Equal(5, battle.View.Query.GetHumanPlayerAmmoFromMachine());
            // The target is drawn at once more and then tapped, because the movement of the view
            // in between may have changed what is chosen. The tap is the one that confirms.
            foreach (var words in (string[])[$"draw own machine > {target}", target]) battle.Do(words);
        }
        // In both cases exactly one shot is gone, so the doubted one was not fired twice by the
        // second draw and the tap.
        Assert.Equal(4, battle.View.Query.GetHumanPlayerAmmoFromMachine());
    }

    /// <summary>Many an ability is only looked at.</summary>
    [Fact]
    public void BackAtTheAttackEverybodyIsMarkedAsBefore()
    {
        using var battle = Begin(["hrossNoriven", "aurvaOlwyn", "sylvaWynna", "sarmaTalvecorSgt", "crevaSorrel"], 15);
        // The one also reaches enemies for whom the attack needs a step, the other helps friends who can still act.
        foreach (var (hero, ability) in ((string, string)[])[("hrossNoriven", "RainOfIce"), ("aurvaOlwyn", "MassHeal")])
        {
            battle.Do(hero);
            // The marks are copied into a list, so the later comparisons are made with what was
            // marked at this moment and not with what is marked by then.
            List<string> before = [.. battle.Marks()];
            battle.Do($"press ButtonAbility_{ability}");
            // This makes sure that the ability changes the marks at all. If it did not, finding
            // them unchanged after going back to the attack would prove nothing.
            Assert.NotEqual(before, battle.Marks());
            battle.Do("press Attack");
            Assert.Equal(before, battle.Marks());
            // The choice is given up before the next hero, who would otherwise be tapped while
            // this one is still chosen and might be taken for a target.
            battle.Do("key Escape");
        }
    }

    /// <summary>Where he stands, two enemies could strike him.</summary>
    [Fact]
    public void WhoeverHasActedHearsThatNothingIsLeftToDoAndWhatAwaitsHim()
    {
        using var battle = new PlayedBattle(["sarmaVessant:20", "sarmaAlmoric:20"], ["skorrNpc1TutWarrior:5", "vethruCorruskar:20"], [[(3, 3), (4, 3)], [(3, 5), (3, 7)]]);
        // The danger zone is switched on first, since one of the two messages is about danger. The
        // hero then acts: the first tap on enemy 2 shows the blow and the second strikes it.
        foreach (var words in (string[])["press DangerZone", "sarmaAlmoric", "enemy 2", "enemy 2"]) battle.Do(words);
        var said = battle.Do("sarmaAlmoric");
        // The words are the keys of texts, searched for as parts of what was said, so other text
        // around them does no harm. Both must come from the same tap.
        foreach (var words in (string[])["BattleHUD_InDanger", "BattleFlyout_NoActionsLeft"]) Assert.Contains(said, it => it.Contains(words, StringComparison.Ordinal));
    }

    /// <summary>Steps, blows and voices.</summary>
    [Theory, InlineData("heard"), InlineData("heard storm")]
    public void EachBlowIsHeardAsItsLineSays(string name)
    {
        // The storm needs its own enemy beside the usual one, so it is set up like the lesson but
        // without teaching it.
        using var battle = name == "heard" ? Begin() : Meet(_lessons["storm"]);
        List<string> faults = [];
        string[] end = ["press EndTurnButton", "press EndTurnButton"];
        // The first 17 steps of play end with the first tap of CombatRestoratives on sarmaAlmoric,
        // one before the tap that would use it. Then come the end of the turn and a last attack.
        // Changing the beginning of play changes this test as well, and the numbers of its steps
        // with it.
        foreach (var (i, words) in (name == "heard" ? [.. _plays["play"].Take(17), .. end, "sarmaVessant", "enemy 2", "enemy 2"] : end).Index())
        {
            battle.Do(words);
            // What was heard is asked for after each step, so that a sound is put down to the
            // words that caused it.
            if (_diary.FindFault($"{name} {i + 1:00}: {words}", battle.Hear()) is { } fault) faults.Add(fault);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>What is tapped in the panel explains itself, and so does whatever a mouse rests on.</summary>
    [Theory, InlineData("signs"), InlineData("shields")]
    public void EachSignInThePanelTellsWhatItsLineSays(string name)
    {
        // The taps bring the battle into the state that is wanted, and the second list names those
        // who are looked at afterwards, one by one.
        string[] taps = ["sarmaAlmoric", "press ButtonAbility_MightOfHeroes", "sarmaVessant", "sarmaVessant", "enemy 2"], all = ["sarmaVessant", "sarmaAlmoric", "grukksZibb", "vuoAdelis", "belvoraPellion", "enemy 1", "enemy 2"];
        if (name == "shields")
        {
            // Here abilities are used that put protection on somebody, and a machine of war is
            // looked at along with the heroes and enemies.
            taps = ["kelvaKesterin", "press ButtonAbility_FlameShield", "press ButtonAbility_FlameShield", "aurvaVessaly", "press ButtonAbility_GlimbrassCage", "enemy 1", "enemy 1"];
            all = ["kelvaKesterin", "enemy 1", "own machine"];
        }
        using var battle = name == "shields" ? Begin(["kelvaKesterin", "aurvaVessaly", "nhorvFerrogast"], 2, it => GiveAmmunition(it, 5))
            : Begin(["sarmaVessant", "sarmaAlmoric", "grukksZibb", "vuoAdelis", "belvoraPellion"], 2, it => it.Units.Find(unit => unit.Id.StartsWith("grukksZibb", StringComparison.Ordinal))!.RemainingHealth = 100);
        // Effects are put on before the taps, so that the panel has signs for them whoever is
        // looked at later. Names stand for units and pairs of numbers for tiles; one tile gets two
        // effects.
        if (name == "signs") battle.Afflict(("sarmaVessant", EffectType.Stunned), ("grukksZibb", EffectType.Pinned), ("enemy 1", EffectType.Stunned), ("3/5", EffectType.Fire), ("3/5", EffectType.Contaminated));
        foreach (var tap in taps) battle.Do(tap);
        List<string> faults = [];
        foreach (var who in all)
        {
            battle.Do(who);
            // Only parts below the panel are taken, so colours of the board, which change with
            // whoever is chosen, do not get into its lines.
            var panel = Diary.LookAtColours().Where(it => it.Part.GetInParents<KalnUnitInfoBarHud>() != null).Select(it => it.Entry).Order(StringComparer.Ordinal);
            if (_colours.FindFault($"{name}: {who}", panel) is { } odd) faults.Add(odd);
            // The words are read after the unit was chosen and before a sign is pressed. What is
            // new after a press is therefore the explanation alone, and not the panel itself.
            var (tooltips, before) = (Globals.Get().menuSystems.TooltipManager, Look());
            // The buttons are put into a list before the first is pressed, since pressing them may
            // change the scene while it is being searched. The number in the name keeps apart
            // signs that have the same name.
            foreach (var (i, sign) in SceneObject.FindAll<KalnUnitInfoBarHud>().Single().GetInChildren<Button>().Where(it => it.ActiveAndEnabled).ToList().Index())
            {
                battle.Press(sign);
                if (_diary.FindFault($"{name}: {who}, {i + 1:00} {sign.SceneObject.Name}", Diary.Except(Look(), before)) is { } fault) faults.Add(fault);
                // It may lie on the next one.
                tooltips.HideCurrentTooltips(true);
            }
            List<string> atRest = [];
            // The panel is searched anew here, and what is switched off or out of sight is passed
            // over, as a mouse could not rest on it.
            foreach (var it in SceneObject.FindAll<KalnUnitInfoBarHud>().Single().GetInChildren<Explanation>().Where(it => it.Enabled && it.IsSeen()))
            {
                it.ShowAtRest();
                // The first line of an explanation is enough to tell which it is. A sign without
                // one adds an empty entry instead of being left out, so a missing explanation
                // shows up in the list.
                atRest.Add(((TooltipManager)tooltips).GetCurrentTooltip()?.Lines.Split('\n')[0].Trim() ?? "");
                tooltips.HideCurrentTooltips(true);
            }
            if (_diary.FindFault($"{name}: {who}, at rest", atRest) is { } wrong) faults.Add(wrong);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Lessons hear it, and so do the server and whoever reads the report of a crash.</summary>
    [Fact]
    public void WhatThePlayerLooksAtIsTold()
    {
        using var battle = Begin();
        var (menus, told) = (Globals.Get().menuSystems, new Listener());
        // The listener subscribes before tracking is enabled, and the first tap must not reach it.
        // This shows that Enable decides and not the subscription.
        menus.GuiTrackingEventBroadcaster.Subscribe(told);
        battle.Do("enemy 1");
        Assert.Empty(told.Heard);
        menus.GuiTracking.Enable();
        // Another enemy than before is tapped, so that the panel has something new to show now
        // that tracking is on.
        battle.Do("enemy 2");
        Assert.Contains((GuiId.InfoBarHud, nameof(KalnUnitInfoBarHud), ActionTypeId.GuiIsShown), told.Heard);

        // The panel goes on to the next one without having been gone.
        told.Heard.Clear();
        battle.Do("enemy 1");
        // Just one entry may come, that something is shown. An entry that the panel was left would
        // mean it had been closed and opened in between.
        Assert.Equal([(GuiId.InfoBarHud, nameof(KalnUnitInfoBarHud), ActionTypeId.GuiIsShown)], told.Heard.Where(it => it.Item1 == GuiId.InfoBarHud));

        var offers = new Menu<UnitDraftingHud>(it => it.Init(menus)).Get()!;
        // What the battle has told so far is thrown away, so the list below holds what the offers
        // tell and nothing before it.
        told.Heard.Clear();
        offers.Show(new(), _ => { }, () => { });
        offers.Hide();
        // Hiding what is hidden already must not be told again: two calls, but one entry that it
        // was left.
        offers.Hide();
        Assert.Equal([(GuiId.UnitDraftingHud, ActionTypeId.GuiIsShown), (GuiId.UnitDraftingHud, ActionTypeId.GuiIsLeft)], told.Heard.Select(it => (it.Item1, it.Item3)));
    }

    /// <summary>
    /// Keeps the generic messages in the order of their arrival, which the tests compare. Messages
    /// about buttons are dropped, so a tap adds nothing to the list by itself.
    /// </summary>
    private sealed class Listener : IGuiTrackingEventReceiver
    {
        public readonly List<(GuiId, string?, ActionTypeId)> Heard = [];

        public void OnButtonInteraction(GuiId guiId, ButtonGuiElementId buttonGuiElementId, ActionTypeId actionTypeId) { }
        public void OnGenericGuiInteraction(GuiId guiId, string? elementId, ActionTypeId actionTypeId) => Heard.Add((guiId, elementId, actionTypeId));
    }

    /// <summary>
    /// Each side names three but gets two places, as the machines, which come last, stand beside
    /// the board and need no tile. Their order must be kept, or a fighter would be without a place.
    /// </summary>
    private static PlayedBattle MeetMachines(int shots) => new(["sarmaVessant:20", "sarmaAlmoric:20", "nhorvFerrogast"], ["skorrNpc1TutWarrior:5", "vethruCorruskar:20", "belvoraOrdnanceBattery"],
        [[(3, 3), (4, 3)], [(3, 5), (3, 7)]], it => GiveAmmunition(it, shots));

    private static void GiveAmmunition(BattleConfiguration battle, int shots)
    {
        // Every player gets the shots, the enemy included, so both machines can fire.
        foreach (var player in battle.Player.Players.Values) player.MachineOfWarAmmo = shots;
    }

    /// <summary>
    /// The heroes get their number here, while the enemies bring theirs along. There are five
    /// places for the one side and three for the other, so the lists that are handed over must not
    /// be longer.
    /// </summary>
    private static PlayedBattle Wander(string[] heroes, string[] enemies, int board) => new([.. heroes.Select(it => $"{it}:20")], enemies, [[(3, 3), (4, 3), (2, 3), (4, 4), (2, 2)], [(3, 5), (3, 6), (5, 6)]], null, board);

    /// <summary>
    /// The enemy of the lesson stands straight ahead of the first hero, five tiles away at (3, 7),
    /// and another stands further off at (5, 8).
    /// </summary>
    private static PlayedBattle Meet(string enemy) => new(["sarmaVessant:20", "sarmaAlmoric:20"], [$"{enemy}:5", "skorrNpc1TutWarrior:5"], [[(3, 2), (4, 2)], [(3, 7), (5, 8)]]);

    /// <summary>
    /// The remaining health of sarmaAlmoric is set to 300 because plays heal him, and the amount is
    /// part of what they compare. He is found by the beginning of his Id, which may go on after the
    /// name.
    /// </summary>
    private static PlayedBattle Begin(Vector2? window = null) => Begin(["sarmaVessant", "sarmaAlmoric", "sarmaApothecary", "skorrWarden", "belvoraPellion"], 2,
        battle => battle.Units.Find(it => it.Id.StartsWith("sarmaAlmoric", StringComparison.Ordinal))!.RemainingHealth = 300, window);

    /// <summary>
    /// There may be fewer heroes than the five places, as with the three of shields. The first
    /// enemy stands next to the first hero, the second two tiles behind him and the third far away,
    /// so the same words reach targets at different distances.
    /// </summary>
    private static PlayedBattle Begin(string[] heroes, int board, Action<BattleConfiguration>? configure = null, Vector2? window = null) => new(
        [.. heroes.Select(it => $"{it}:20")], ["skorrNpc1TutWarrior:5", "vethruCorruskar:20", "skorrNpc1TutWarrior:20"], [[(3, 3), (4, 3), (2, 3), (4, 4), (2, 2)], [(3, 4), (3, 6), (6, 8)]], configure, board, window);

    /// <summary>
    /// The entries are copied into a list at once, so a state taken before a tap stays as it was
    /// when the board goes on changing.
    /// </summary>
    private static List<string> Look() => [.. Diary.Read()];
}
