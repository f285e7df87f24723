/*
 * Gives battle screens fixed facts about a match without running one. The statistics are constants
 * that describe one small battle, and the visual queries describe a board on which nothing is
 * selected or finished. Callback properties only store what is assigned to them; no method here
 * calls them, so the scene has to raise the events itself. Where an answer must vary, a scene sets
 * a delegate.
 */
using KalnBattle;
using KalnCore;
using KalnMeta;

namespace KalnClient;

/// <summary>The statistics of a battle of two turns in which three enemies have fallen.</summary>
[Refuses(RefusesAttribute.All)]
public class TestBattleStatisticQuery : TestDouble<IBattleStatisticQuery>
{
    /// <summary>
    /// The human player is Team1_Default, so a scene's own units should belong to that team if they
    /// are to count as the player's.
    /// </summary>
    public TeamId GetHumanPlayerTeamId() => TeamId.Team1_Default;
    public int GetTurnsStartedByPlayer() => 2;
    public int GetDefeatedUnitsCount() => 3;
    public int GetHumanPlayerAmmoUsed() => 2;
}

/// <summary>The same battle for quests, which need all of its statistics.</summary>
[Refuses("")]
public class BattleOfQuests : TestBattleStatisticQuery;

/// <summary>Keeps the callbacks of a display, so that a scene can call them as a match would.</summary>
[Refuses("FakeDiscrepancy")]
public class TestSynchronousRunner : TestDouble<ISynchronousRunner>
{
    /// <summary>
    /// Each callback is null until a display assigns it, so a scene has to create the display
    /// first; a plain assignment replaces an earlier callback.
    /// </summary>
    public Action<bool>? OnConnectionChanged { get; set; }
    public Action<bool, GameEndedReason>? OnGameEnded { get; set; }
    public Action<int>? OnEnemyEmoteReceived { get; set; }
    public Action<long>? OnLatencyUpdate { get; set; }
    public Action<TurnTimerModel>? OnTurnStart { get; set; }
}

[Refuses(RefusesAttribute.All)]
public class TestStateMachineActions : TestDouble<IStateMachineActions>
{
    /// <summary>
    /// Always null, so code that reads the selection must cope with there being none.
    /// </summary>
    public IBoardSelection? BoardSelection => null;
    public Action<IUnitAbility>? SelectedAbilityChanged { get; set; }
    public Action<IUnitAbility>? AbilitySelfCasted { get; set; }
    public Action? OnEndTurnButtonTapped { get; set; }

    public void FlyoutOverkillAttack() { }
}

[Refuses(RefusesAttribute.All)]
[AnswersNone("LockTileConfiguration")]
public class TestVisualBattleQuery : TestDouble<IVisualBattleQuery>
{
    public Func<IEntity, IEntity>? _UnitTile;
    public Func<IEntity, IEntity, ActiveAbilityType, bool>? _HasEligibleTargetForAbility;

    /// <summary>
    /// Answers from _HasEligibleTargetForAbility, whose name differs from the method's; without
    /// that delegate no ability has a target.
    /// </summary>
    public bool HasValidTargetForAbility(IEntity attacker, IEntity attackerTile, ActiveAbilityType activeAbilityType) => _HasEligibleTargetForAbility?.Invoke(attacker, attackerTile, activeAbilityType) == true;
    public bool AreAdjacent() => true;
    public bool IsBattleObscured() => true;
    public int GetFixedArmorScaleValue() => 100;
    /// <summary>
    /// Grows with the turns so that displayed scores can be told apart: 3 turns give 30.
    /// </summary>
    public int GetScoreForTurnSkipping(int turns) => turns * 10;
    public int GetBoardMinElevation() => 0;
    public int GetCurrentAbilityCooldown() => 0;
    public bool HasTimeoutsDisabled() => false;
    public bool HasVictoryCondition() => false;
    public bool HasPreventTileInspection() => false;
    public bool IsBattleFinishedInVisuals() => false;
    public bool IsTeleporting() => false;
    public bool IsCurrentHumanPlayerInteractionForbidden() => false;
    public bool IsInCampaignIntroLevel() => false;
    public void SetKalnGameViews() { }
    public IEntity? ClickableEntity() => null;
    public IEntity? ClickableUnit() => null;
    /// <summary>
    /// A wrapped null stands for no weapon, since this return type is NullableRef and not a plain
    /// reference.
    /// </summary>
    public NullableRef<WeaponProfile> GetAttackWeaponForDefaultNormalAttack() => NullableRef<WeaponProfile>.Null;

    public bool HasGameModeReasonNotToStartMatch(List<string> units, out GameModeReasonNotToStartMatch? reason)
    {
        // The out value must be set before returning; null agrees with false, so no line-up is
        // ever kept from starting.
        reason = null;
        return false;
    }
}

public class TestVisualQuery : TestDouble<IVisualQuery>
{
    /// <summary>
    /// All three answers name Home, and peeking gives the same as getting because no state is used
    /// up.
    /// </summary>
    public ScreenType GetCurrentScreen() => ScreenType.Home;
    public InitialScreenAfterLoading GetInitialScreenAfterLoading() => InitialScreenAfterLoading.Home;
    public InitialScreenAfterLoading PeekInitialScreenAfterLoading() => InitialScreenAfterLoading.Home;
}
