/*
 * Turns the totals of one battle into experience for its units. The constructor takes the sums
 * over all units and fixes the pool of experience from the enemy power; Calculate then runs per
 * unit with that unit's own counts. It draws three shares of the pool through GetShare, and
 * CalculateFinalUnitXp averages them, applies the death multiplier and the modifiers and returns a
 * whole number. The fields are readonly, so units can be computed in any order.
 */
using KalnCore;

namespace KalnMeta;

public struct AdditionalXpSettings
{
    /// <summary>Whether units get no experience for staying alive.</summary>
    public bool excludePresence;
}

public class BossData
{
    public int bossPower;
    public int bossDamageDealt;
    /// <summary>
    /// A divisor in the boss formula, so it must not be 0. Damage of 50 against a maximum of 200
    /// adds a quarter of bossPower to the enemy power.
    /// </summary>
    public int bossMaxHealth;
}

/// <summary>Computes the experience of units after a battle. Each unit gets the average of its shares in turns survived, in kills and in health changed.</summary>
public class XPFormula
{
    private readonly Fix64 _accumulatedAmountOfPlayerTurnsAllPlayerUnitsWereAlive;
    private readonly Fix64 _accumulatedPowerOfAllEnemyUnitsToConsider;
    private readonly Fix64 _accumulatedHpChangedOfAllUnits;
    private readonly Fix64 _battleXp;
    private readonly Fix64 _deathMultiplier;
    private readonly AdditionalXpSettings _additionalXpSettings;
    private readonly IKalnLogger _logger;
    private readonly List<AModifier>? _modifiers;

    /// <param name="deathMultiplier">The part of the experience that a fallen unit keeps.</param>
    /// <param name="bossData">Null outside boss fights.</param>
    public XPFormula(
        IKalnLogger logger, int accumulatedAmountOfPlayerTurnsAllPlayerUnitsWereAlive, int accumulatedPowerOfAllEnemyUnitsToConsider,
        int accumulatedPowerOfAllEnemyUnitsDamaged, int accumulatedPowerOfAllFriendlyUnitsRestored, Fix64 deathMultiplier, List<AModifier>? modifiers,
        BossData? bossData, AdditionalXpSettings additionalXpSettings)
    {
        (_logger, _modifiers, _deathMultiplier, _additionalXpSettings) = (logger, modifiers, deathMultiplier, additionalXpSettings);
        _accumulatedAmountOfPlayerTurnsAllPlayerUnitsWereAlive = accumulatedAmountOfPlayerTurnsAllPlayerUnitsWereAlive;
        _accumulatedPowerOfAllEnemyUnitsToConsider = accumulatedPowerOfAllEnemyUnitsToConsider;
        // The cast makes the sum run in Fix64 instead of int.
        _accumulatedHpChangedOfAllUnits = (Fix64)accumulatedPowerOfAllEnemyUnitsDamaged + accumulatedPowerOfAllFriendlyUnitsRestored;
        _battleXp = bossData == null
            ? CalculateTotalBattleXp(accumulatedPowerOfAllEnemyUnitsToConsider)
            : CalculateTotalBattleXpForBossFight(accumulatedPowerOfAllEnemyUnitsToConsider, bossData);
    }

    public virtual int Calculate(
        int amountOfPlayerTurnsTheUnitWasAlive, int amountOfPowerKilled, int amountOfPowerDamaged, int amountOfPowerRestored, bool isUnitDead,
        UnitProperties unitProperties)
    {
        Fix64 presence = CalculatePresenceXp(
            amountOfPlayerTurnsTheUnitWasAlive, _accumulatedAmountOfPlayerTurnsAllPlayerUnitsWereAlive, _battleXp, _additionalXpSettings);
        Fix64 kill = CalculateKillXp(amountOfPowerKilled, _accumulatedPowerOfAllEnemyUnitsToConsider, _battleXp);
        Fix64 hpChange = CalculateHpChangeXp(amountOfPowerDamaged, amountOfPowerRestored, _accumulatedHpChangedOfAllUnits, _battleXp);
        int final = CalculateFinalUnitXp(presence, kill, hpChange, isUnitDead ? _deathMultiplier : null, _modifiers, unitProperties);
        _logger.Log(
            "Xp formula calculation", LogTopic.Xp, LogLevel.Info, StackDict.New("Presence", presence, "Kills", kill, "HpChange", hpChange, "Final", final));
        return final;
    }

    /// <summary>
    /// The root lets the pool grow more slowly than the enemy power: 100 gives 10, 150 gives about
    /// 12.2 and so 13, and 400 gives 20.
    /// </summary>
    public static Fix64 CalculateTotalBattleXp(int enemyPower) => Fix64.Ceiling(Fix64.Sqrt(enemyPower));

    /// <summary>The experience for the whole battle. The boss's power counts in proportion to the health that the boss has lost.</summary>
    public static Fix64 CalculateTotalBattleXpForBossFight(int enemyPower, BossData bossData) =>
        Fix64.Ceiling(Fix64.Sqrt(enemyPower + (Fix64)bossData.bossPower * bossData.bossDamageDealt / bossData.bossMaxHealth));

    /// <summary>
    /// With presence excluded this share is 0, yet the average still divides by three, so the other
    /// two shares do not grow to make up for it.
    /// </summary>
    public static Fix64 CalculatePresenceXp(int turnsAlive, Fix64 turnsOfAll, Fix64 battleXp, AdditionalXpSettings settings) =>
        settings.excludePresence ? 0 : GetShare(turnsAlive, turnsOfAll, battleXp);

    public static Fix64 CalculateKillXp(int powerKilled, Fix64 powerOfEnemies, Fix64 battleXp) => GetShare(powerKilled, powerOfEnemies, battleXp);

    public static Fix64 CalculateHpChangeXp(int powerDamaged, int powerRestored, Fix64 changedByAll, Fix64 battleXp) =>
        GetShare(powerDamaged + powerRestored, changedByAll, battleXp);

    /// <param name="deathMultiplier">The part of the experience that a fallen unit keeps; null for a unit that is alive.</param>
    public static int CalculateFinalUnitXp(
        Fix64 presence, Fix64 kill, Fix64 hpChange, Fix64? deathMultiplier, List<AModifier>? modifiers, UnitProperties unitProperties)
    {
        // Shares of 6, 4 and 3 average 4.33, which rounds up to 5. A death multiplier of 0.25 then
        // makes 1.25, which rounds to 1.
        Fix64 xp = Fix64.Ceiling((presence + kill + hpChange) / 3);
        if (deathMultiplier is { } multiplier) xp = Fix64.Round(xp * multiplier);
        // Modifiers come last, so they act on the value already reduced by death; the floor drops
        // any fraction that they leave.
        return (int)Fix64.Floor(modifiers.Filter<Modifier_UnitXp>().Apply(xp, unitProperties));
    }

    /// <summary>
    /// Dividing first gives the unit's part of the total: 2 of 8 in a pool of 12 gives 3. A total
    /// of 0 gives 0 instead of a division by zero.
    /// </summary>
    private static Fix64 GetShare(int own, Fix64 all, Fix64 battleXp) => own == 0 || all == 0 ? 0 : own / all * battleXp;
}
