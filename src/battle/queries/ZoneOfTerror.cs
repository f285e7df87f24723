namespace KalnBattle;

public sealed class ZoneOfTerror;
