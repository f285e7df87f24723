global using KalnBattle.AI;
