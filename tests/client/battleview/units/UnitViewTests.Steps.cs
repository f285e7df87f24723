/*
 * Plays a life's worth of steps to one unit view and compares what can be seen, heard or is asked
 * for with the lines of a diary, StepDiary.txt. For each entry of _life the test forgets earlier
 * calls, runs the handler that StepHandlerFactory makes for the type, lets a fixed number of
 * frames pass and turns every difference into a line. The unit, the machine and the tile stay the
 * same throughout, so what a step shows depends on the steps before it.
 */
using System.Globalization;
using Engine;
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;

namespace KalnClient.Tests;

// What the board shows of each step of the stream, to whoever sees it happen to one unit
public sealed partial class UnitViewTests
{
    /// <summary>
    /// Fifteen frames of 1/30 second give each step half a second. The other numbers are ids of a
    /// machine, a tile and two players; the tags in _life repeat them as plain text, so a change
    /// here has to be made there as well.
    /// </summary>
    private const int FramesOfStep = 15, Machine = 8, Ground = 20, Own = 1, Foe = 2;

    /// <summary>
    /// Asked by number and name, such as "01 a blow", so a step put in between changes the heading
    /// of each one after it.
    /// </summary>
    private static readonly Diary _steps = new("client", "battleview", "units", "StepDiary.txt");

    /// <summary>In this order, as the unit keeps what it has got.</summary>
    private static readonly (string Name, StepType Type, int Whom, string Tags)[] _life =
    [
        ("a blow", StepType.UnitDamaged, 7, "UnitStats_RemainingHealth=90"),
        ("a heavy blow", StepType.UnitDamaged, 7, "UnitStats_RemainingHealth=50 Attack_DidCrit=1"),
        ("a blocked blow", StepType.UnitDamaged, 7, "UnitStats_RemainingHealth=47 Attack_DidBlock=1"),
        ("a blow that misses", StepType.UnitDamaged, 7, "Attack_DidEvade=1"),
        ("a blow that leaves little", StepType.UnitDamaged, 7, "UnitStats_RemainingHealth=20"),
        ("healing", StepType.HealInfo, 7, "UnitStats_RemainingHealth=70 Amount=50 UnitStats_NumberOfMembers=4"),
        ("healing without a wound", StepType.HealInfo, 7, "UnitStats_RemainingHealth=70 UnitStats_WasWoundedBeforeHeal=0"),
        ("spoilt healing", StepType.HealInfo, 7, "UnitStats_RemainingHealth=65 Amount=0"),
        ("a shield", StepType.ChangeStats, 7, "UnitStats_MaxShield=30 UnitStats_RemainingShield=30 UnitStats_ShieldIsFriendly=1"),
        ("a blow on the shield", StepType.UnitDamaged, 7, "UnitStats_RemainingShield=10"),
        ("an enemy's shield", StepType.ChangeStats, 7, "UnitStats_ShieldIsFriendly=0"),
        ("the end of the shield", StepType.UnitDamaged, 7, "UnitStats_RemainingShield=0"),
        ("armour", StepType.ChangeStats, 7, "UnitStats_MaxArmor=20 UnitStats_InitRemainingArmor=5"),
        ("more armour", StepType.RestoreArmorInfo, 7, "UnitStats_RemainingArmor=15"),
        ("repair", StepType.RepairInfo, 7, "UnitStats_RemainingHealth=80 UnitStats_RemainingArmor=20 UnitStats_NumberOfMembers=4"),
        ("a price", StepType.ChangeStats, 7, "UnitStats_RemainingHealth=60"),
        ("a drink", StepType.ChangeStats, 7, "UnitStats_AddTrait=Drunk"),
        ("a talent", StepType.ChangeStats, 7, "UnitStats_AddTrait=Flying"),
        ("another master", StepType.ChangeUnitOwner, 7, "Unit_Owner_Id=2"),
        ("the own master", StepType.ChangeUnitOwner, 7, "Unit_Owner_Id=1"),
        ("a flight", StepType.UnitFled, 7, ""),
        ("a push", StepType.ChangePosition, 7, "Unit_Foot_Tile_Id_1=20"),
        ("a turn", StepType.RotateUnit, 7, "Direction=2"),
        ("own ground", StepType.TerritoryCapture, Ground, "Player_Id=1 Team_Index=1"),
        ("lost ground", StepType.TerritoryCapture, Ground, "Player_Id=2 Team_Index=2"),
        ("own shots", StepType.SpendAmmo, Machine, "Player_Id=1 SpentAmmo=2"),
        ("others' shots", StepType.SpendAmmo, Machine, "Player_Id=2 SpentAmmo=2"),
        ("points", StepType.AddVictoryPoints, 0, "Player_Id=1 VictoryPointAmount=3"),
        ("own reinforcement", StepType.ChangePlayerReinforcement, Own, "ReinforcementPoints=4"),
        ("others' reinforcement", StepType.ChangePlayerReinforcement, Foe, "ReinforcementPoints=4"),
        ("score", StepType.AddScore, 0, "Player_Id=1 Score_Points_Total=9 Score_Points_Added=4 Score_Event_Type=1 Score_UnitSource=7 Score_Points_Added_Secondary=1"),
        ("somebody after the turn", StepType.AddUnit, 30, "Unit_Owner_Id=2 Unit_SpawnSource=AfterTurn"),
        ("somebody chosen", StepType.AddUnit, 30, "Unit_Owner_Id=1 Unit_SpawnSource=Drafting"),
        ("somebody called", StepType.AddUnit, 30, "Unit_Owner_Id=1 Unit_SpawnSource=Ability Unit_IsSummoned=1"),
        ("a turn of the own side", StepType.StartTurn, 0, ""),
        ("a deadly blow", StepType.UnitDamaged, 7, "UnitStats_RemainingHealth=0 UnitStats_RemainingArmor=0"),
        ("a push after death", StepType.ChangePosition, 7, "Unit_Foot_Tile_Id_1=20"),
        ("a return", StepType.Revive, 7, ""),
        ("new health", StepType.HealInfo, 7, "UnitStats_RemainingHealth=30 UnitStats_NumberOfMembers=1"),
        ("too deadly a blow", StepType.UnitDamaged, 7, "UnitStats_RemainingHealth=0 Attack_WasOverkill=1"),
        ("a victory", StepType.FinishMatch, 0, "Match_Winner=2"),
    ];

    [Fact]
    public void EachStepIsShownAsItsLineSays()
    {
        var (tile, machine) = (Tile(2, 2), _createMachine());
        tile.Id = (EntityId)Ground;
        // Lookups by id answer for one id and give null for others, so a handler that asks for the
        // wrong one finds nothing. Player 1 is a friend of the device's owner, player 2 is not.
        var views = Fake<IKalnGameViews>.New().On("GetUnitView", it => Is(it, 7) ? _unit : null).On("GetActor", it => Is(it, 7) ? _unit : null).On("GetMachineView", it => Is(it, Machine) ? machine : null)
            .On("GetTileView", it => Is(it, Ground) ? tile : null).On("GetTileViews", _ => new List<TileView> { tile }).On("GetAllMachineViews", _ => new[] { machine }).On("GetAllUnitViews", _ => new[] { _unit })
            .On("IsPlayerFriendOfDeviceOwner", it => (int)(PlayerId)it[0]! == Own).On("GetPlayerInfo", it => ((PlayerId)(int)(EntityId)it[0]!, TeamId.Team1_Default, Is(it, Own)))
            .On("IsPlayerHumanControlled", _ => true);
        var query = Fake<IVisualBattleQuery>.New().On("PlayerIdOfHumanOnThisDevice", _ => (EntityId)Own).On("GetEnemyPlayerIds", _ => new List<EntityId> { (EntityId)Own });
        var (hud, input, source, actions) = (Fake<IKalnGameHud>.New(), Fake<IUnitSelectionFsmStateChanger>.New(), Fake<IGameModeSource>.New(), Fake<IStateMachineActions>.New());
        StepHandlerFactory steps = new(
            Fake<IKalnLogger>.New().Object, hud.Object, input.Object, views.Object, new SceneObject("Routines").Add<CallbackGameObject>(), new(0), actions.Object, source.Object, Fake<ITutorialManager>.New().Object,
            query.Object, Fake<IBattleStatisticQuery>.New().Object, new());
        BattleSenses.AreEyesOpen = true;
        // Faults are gathered and asserted after the last step, so that one run tells of each step
        // that differs.
        var (listen, fakes, faults) = (BattleSenses.Listen(), (Fake[])[hud, input, source, actions, views, _actions], new List<string>());
        foreach (var (i, (name, type, whom, tags)) in _life.Index())
        {
            // Otherwise the calls of earlier steps would be told again under this one.
            foreach (var fake in fakes) fake.Calls.Clear();
            // The first picture has to be taken before the handler runs. The film looks again
            // after each frame, which catches what comes and goes between the first picture and
            // the last.
            var (film, seen, isDone) = (new Film(NameOf), Look(), false);
            steps.CreateQueueableHandler(type).Execute(new StepMessage(null, (EntityId)whom, type, Read(tags)) { Number = i + 1 }, _ => isDone = true);
            for (var frame = 0; frame < FramesOfStep; frame++)
            {
                Frame();
                film.Look();
            }
            var now = Look();
            // What is new since the first picture stands as it is, what has gone gets "no" in
            // front: if health falls from 100 to 90, the line with 90 is told, and "no" with the
            // line of 100. "goes on" means that the handler has not called back within its frames.
            if (_steps.FindFault($"{i + 1:00} {name}",
            [
                .. isDone ? [] : new[] { "goes on" }, .. fakes.SelectMany(it => it.Calls).Where(it => !IsQuestion(it.Operation)).Select(it => $"{it.Operation} {string.Join(' ', it.Arguments.Select(Word).Where(word => word != ""))}".Trim()),
                .. listen().Select(it => $"heard {it}"), .. Diary.Except(now, seen), .. Diary.Except(seen, now).Select(it => $"no {it}"), .. film.Tell(),
            ]) is { } fault) faults.Add(fault);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        // One line holds state, health, armour and shield; each active section of the bar adds its
        // colour and fill. The invariant culture keeps the point in 0.50 wherever the test runs.
        List<string> Look() =>
        [
            $"{_unit.State} {_unit.Health} {_unit.Armor} {_unit.Shield}{(_unit.IsFriend ? "" : " of the enemy")}{(machine.IsDead() ? ", no machine" : "")}", 
            .. _unit.Hud.Value!.GetInChildren<HealthBarWithPredictionSection>().Where(it => it.SceneObject.ActiveInHierarchy).Select(it => string.Create(CultureInfo.InvariantCulture, $"bar {Hex(it._foregroundBar.Color)} {it._foregroundBar.RectTransform.AnchorMax.X:0.00}{(it._backgroundBar.SceneObject.ActiveSelf ? $" of {it._backgroundBar.RectTransform.AnchorMax.X:0.00}" : "")}")),
        ];

        // Fractions are cut off, not rounded: 0.5 * 255 = 127.5 becomes 127, which is 7F.
        static string Hex(Color color) => $"{(int)(color.R * 255):X2}{(int)(color.G * 255):X2}{(int)(color.B * 255):X2}";

        static bool Is(object?[] arguments, int id) => Equals(arguments[0], (EntityId)id);
        // Goes by how the name begins, so an action whose name starts with one of these words
        // would be missing from the diary.
        static bool IsQuestion(string operation) => Array.Exists((string[])["Get", "Is", "Has", "get_", "Can"], it => operation.StartsWith(it, StringComparison.Ordinal));
        static string Word(object? it) => it is Enum or int or bool or string or EntityId ? string.Create(CultureInfo.InvariantCulture, $"{it}") : "";
        static string? NameOf(SceneObject it) => it.Name is "SoundSystems" or "Land" or "Camera" ? null : it.Name is "Board" or "UnitPool" or "EffectPool" or "Routines" ? Film.Unseen : Film.NameOf(it);
    }

    /// <summary>
    /// Makes "UnitStats_AddTrait=Drunk" a pair of tag and number. A value is tried as a number,
    /// then as a UnitTrait, then as a SpawnSource, so a name in both enumerations is read as the
    /// trait, and one in neither throws. An empty text gives no tags.
    /// </summary>
    private static OrderedDictionary<TagKey, int> Read(string tags) => Tags([.. tags.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(it => it.Split('=')).Select(it => (Enum.Parse<TagKey>(it[0]),
        int.TryParse(it[1], out var number) ? number : Enum.TryParse<UnitTrait>(it[1], out var trait) ? (int)trait : (int)Enum.Parse<SpawnSource>(it[1])))]);
}
