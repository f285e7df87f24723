namespace KalnBattle;

public abstract class TargetsSelector;
