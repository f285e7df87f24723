namespace KalnBattle;

public struct MinMaxDamage;
public struct DamagePredictionDamage;
public struct DamagePredictionResult;
public struct HealPredictionResult;
public struct RepairPredictionResult;
public struct ArmorRestorePredictionResult;
public struct StealPredictionResult;
public struct MachineHitInfo;
